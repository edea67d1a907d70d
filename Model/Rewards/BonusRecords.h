#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Utility/RecordTypes.h"

// What makes a level start or pay better for a while, as saved.

struct MomsGiftData {
    int32_t currentValue = 0;  // gifts that the next level gets
    RECORD(MomsGiftData, currentValue)
};

struct OneActiveBonusReward {
    ::RewardType RewardType = ::RewardType::None;
    int64_t EndTimestamp = 0;
    int32_t Amount = 0;
    RECORD(OneActiveBonusReward, RewardType, EndTimestamp, Amount)
    bool IsActive() const;
};

struct ActiveBonusRewards {
    std::vector<OneActiveBonusReward> ActiveBonusRewardsList;
    RECORD(ActiveBonusRewards, ActiveBonusRewardsList)
};

struct SuperCopterState {
    int32_t Wins = 0;
    RECORD(SuperCopterState, Wins)
};
