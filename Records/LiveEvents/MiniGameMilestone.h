#pragma once

#include "Records/Rewards/Reward.h"

// A milestone on the progress bar of an event, and the rewards for reaching it.
struct MiniGameMilestone {
    int32_t points = 0;  // counted from the previous milestone
    std::vector<Reward> rewards;
    RECORD(MiniGameMilestone, points, rewards)
};
