#pragma once

#include "Utility/Record.h"

// Mom's Gift: what the player starts a level with after several wins in a row.

ENUM(MomsGiftRewardType, int32_t, ExtraCard, ExtraPropeller, LessStreak)

struct MomsGiftReward {
    MomsGiftRewardType RewardType = MomsGiftRewardType::ExtraCard;
    int32_t Amount = 0;
    RECORD(MomsGiftReward, RewardType, Amount)
};

struct MomsGiftLevelStarter {
    bool Enabled = false;
    int32_t CurrentValue = 0;
    int32_t MaxValue = 0;
    std::vector<MomsGiftReward> Rewards;
    RECORD(MomsGiftLevelStarter, Enabled, CurrentValue, MaxValue, Rewards)

    bool HasReward(MomsGiftRewardType type) const {
        for (auto& reward : Rewards)
            if (reward.RewardType == type)
                return true;
        return false;
    }
};
