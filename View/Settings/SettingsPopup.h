#pragma once

#include "View/Popup/Popup.h"

class SettingsPopup : public Popup {
public:
    static Ref<SettingsPopup> Show();
};
