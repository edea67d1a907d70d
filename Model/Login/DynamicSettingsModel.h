#pragma once

#include "Model/BaseModel.h"
#include "Records/Login/DynamicSettings.h"

// The settings that the server has sent with the last login.
class DynamicSettingsModel : public BaseModel<DynamicSettingsModel> {
public:
    ::DynamicSettings DynamicSettings;

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;

    bool EnabledBadLevelReporting() const { return DynamicSettings.enabledBadLevelReporting; }
    bool EnabledDebugPopup() const { return DynamicSettings.enabledDebugPopup; }
    const ::RegistrationWallet& RegistrationWallet() const { return DynamicSettings.platformSettings.registrationWallet; }
};
