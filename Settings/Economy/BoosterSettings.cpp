/*
 * Finds a booster's settings by reward type and rejects lists that contain anything else.
 */
#include "Settings/Economy/BoosterSettings.h"

#include "Records/Rewards/RewardKind.h"

const BoosterItemSettings* BoosterSettings::GetSettings(RewardType type) const {
    for (auto& item : Boosters)
        if (item.RewardType == type)
            return &item;
    // PriceOfItem relies on this null to try the power-ups next.
    return nullptr;
}

std::string BoosterSettings::ValidateSettings() const {
    for (auto& item : Boosters)
        if (!IsBooster(item.RewardType))
            return "Invalid reward type set for booster!";
    return {};
}
