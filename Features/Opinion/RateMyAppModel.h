#pragma once

#include "Model/BaseModel.h"
#include "Records/Login/DynamicSettings.h"

// Decides when to ask the player to rate the game in the store: after several wins in a row, and then not again for a long time.
class RateMyAppModel : public BaseModel<RateMyAppModel> {
public:
    bool ShouldShow() const;
    void OnShown(bool confirmRate);
    void OnConfirmRate();
    void OnLaterRate();

    void Initialize(const LoginResponse& loginResponse, UserData&) override;

private:
    RateMyAppSettings _settings;
};
