/*
 * Finds a chest's rewards by type; an entry with an empty list still counts.
 */
#include "Settings/Economy/ChestSettings.h"

const std::vector<Reward>& ChestSettings::GetRewardsForChest(RewardType type) const {
    for (auto& content : chestContentSettings)
        if (content.rewardType == type)
            return content.rewards;
    return smallChestRewards;
}
