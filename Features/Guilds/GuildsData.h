#pragma once

#include "Records/Rewards/RewardSource.h"
#include "Utility/Record.h"

#include <vector>

// What the server was asked for and hasn't confirmed: a new team, a mate's gift, help for a mate. Coins change hands once,
// whatever becomes of the answer.
struct GuildDeal {
    RewardSource source{};  // which of them
    int64_t messageId = 0;  // what it is about in the chat; 0: a new team
    int32_t coins = 0;      // still to come, or below 0 to be paid
    RECORD(GuildDeal, source, messageId, coins)
};

struct GuildsData {
    int64_t LastLifeRequestTimestamp = 0, LastShardsRequestTimestamp = 0;
    std::vector<GuildDeal> deals;
    std::vector<int64_t> settled;  // by message, the last ones: on a bad day the chat may offer them again
    RECORD(GuildsData, LastLifeRequestTimestamp, LastShardsRequestTimestamp, deals, settled)

    GuildDeal* FindDeal(int64_t messageId);
    bool IsSettled(int64_t messageId) const;
};
