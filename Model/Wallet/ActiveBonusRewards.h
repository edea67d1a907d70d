#pragma once

#include "GameMechanics/Data/RewardType.h"

// A saved bonus that lasts for some time: a multiplier for rewards, or extra cards.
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
