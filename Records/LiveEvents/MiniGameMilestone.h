#pragma once

#include "Records/Rewards/Reward.h"

// A step of an event's track, with what it brings.
struct MiniGameMilestone {
    int32_t points = 0;  // counted from the step before
    std::vector<Reward> rewards;
    RECORD(MiniGameMilestone, points, rewards)
};
