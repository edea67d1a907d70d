#pragma once

#include "Records/Rewards/Reward.h"

// A step on the track of an event, and its rewards.
struct MiniGameMilestone {
    int32_t points = 0;  // counted from the previous step
    std::vector<Reward> rewards;
    RECORD(MiniGameMilestone, points, rewards)
};
