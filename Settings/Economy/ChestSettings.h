#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"

struct ChestContentSettings {
    RewardType rewardType = RewardType::None;
    std::vector<Reward> rewards;
    RECORD(ChestContentSettings, rewardType, rewards)
};

// What lies in a chest.
struct ChestSettings : DataAssetSettings<ChestSettings> {
    std::vector<Reward> smallChestRewards;  // of every chest without an entry of its own
    std::vector<ChestContentSettings> chestContentSettings;
    RECORD(ChestSettings, smallChestRewards, chestContentSettings)

    const std::vector<Reward>& GetRewardsForChest(RewardType type) const;
};
