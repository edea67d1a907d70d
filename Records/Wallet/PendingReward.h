#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

// A reward that the player can collect from the server.
struct PendingReward {
    int64_t id = 0;
    std::optional<Reward> reward;
    RECORD(PendingReward, id, reward)
};
