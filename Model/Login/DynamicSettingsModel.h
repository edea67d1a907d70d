#pragma once

#include "Model/BaseModel.h"
#include "Records/Login/DynamicSettings.h"

// What the server tuned at the last login, for whoever asks.
class DynamicSettingsModel : public BaseModel<DynamicSettingsModel> {
public:
    ::DynamicSettings DynamicSettings;

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;

    bool EnabledBadLevelReporting() const { return DynamicSettings.enabledBadLevelReporting; }
    bool EnabledDebugPopup() const { return DynamicSettings.enabledDebugPopup; }
    const ::RegistrationWallet& RegistrationWallet() const { return DynamicSettings.platformSettings.registrationWallet; }
};
