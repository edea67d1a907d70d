#pragma once

#include "View/Home/NavigationScreenView.h"

class SettingsScreenController : public NavigationScreenView {
public:
    void Selected() override;
};
