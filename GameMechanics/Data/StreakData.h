#pragma once

#include "Utility/Record.h"

// Level files contain the numbers: never change one.
ENUM(StreakRewardType, int32_t, Coins = 1, Wildcard = 2, ExtraCard = 3, Propeller = 12, Random = 80, DoubleJoker = 81)

struct StreakReward {
    StreakRewardType RewardType = StreakRewardType::Coins;
    int32_t Amount = 0;
    RECORD(StreakReward, RewardType, Amount)
};

// One streak of a level: how many cards must be played in a row, and the reward.
struct OneStreakData {
    int32_t cardsNeeded = 0;
    StreakReward Reward;
    RECORD(OneStreakData, cardsNeeded, Reward)
};
