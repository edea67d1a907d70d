#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Services/Bundles/DataAssetSettings.h"

// Prices and unlock levels of the power-ups.

struct OnePowerUpSettings {
    ::RewardType RewardType = ::RewardType::None;
    int32_t PackAmount = 3, Price = 0, UnlockLevel = 0;
    RECORD(OnePowerUpSettings, RewardType, PackAmount, Price, UnlockLevel)
};

struct PowerUpSettings : DataAssetSettings<PowerUpSettings> {
    std::vector<OnePowerUpSettings> PowerUps;
    int32_t UnlockGiftInMins = 600;
    RECORD(PowerUpSettings, PowerUps, UnlockGiftInMins)

    const OnePowerUpSettings* GetSettings(RewardType type) const;
    std::string ValidateSettings() const;
};
