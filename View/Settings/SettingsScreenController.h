#pragma once

#include "View/Home/NavigationScreenView.h"

class SettingsRows;

class SettingsScreenController : public NavigationScreenView {
public:
    Ref<SettingsRows> rows;

    void Selected() override;
};
