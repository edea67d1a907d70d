#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"

struct ChestContentSettings {
    RewardType rewardType = RewardType::None;
    std::vector<Reward> rewards;
    RECORD(ChestContentSettings, rewardType, rewards)
};

// The contents of the chests.
struct ChestSettings : DataAssetSettings<ChestSettings> {
    std::vector<Reward> smallChestRewards;  // for every kind of chest without an entry in chestContentSettings
    std::vector<ChestContentSettings> chestContentSettings;
    RECORD(ChestSettings, smallChestRewards, chestContentSettings)

    const std::vector<Reward>& GetRewardsForChest(RewardType type) const;
};
