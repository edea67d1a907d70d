#pragma once

#include "Model/BaseModel.h"
#include "Records/Login/DynamicSettings.h"

// Asks for a rating after wins in a row, and then not again for long.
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
