#include "Settings/Economy/PowerUpSettings.h"

#include "Records/Rewards/RewardKind.h"

const OnePowerUpSettings* PowerUpSettings::GetSettings(RewardType type) const {
    for (auto& item : PowerUps)
        if (item.RewardType == type)
            return &item;
    return nullptr;
}

std::string PowerUpSettings::ValidateSettings() const {
    for (auto& item : PowerUps)
        if (!IsPowerUp(item.RewardType))
            return "Invalid reward type set for power up!";
    return {};
}
