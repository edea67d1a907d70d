#pragma once

#include "Records/Rewards/RewardSource.h"
#include "Utility/Record.h"

#include <vector>

// A request that changes the player's coins and that the server hasn't confirmed yet: founding a guild, taking a member's gift, or
// helping a member. With these notes, the coins are paid or given exactly once, even if an answer gets lost.
struct GuildDeal {
    RewardSource source{};  // the kind of request
    int64_t messageId = 0;  // the chat message with the gift or the request for help; 0 for founding a guild
    int32_t coins = 0;      // coins that the player still gets; below 0 if the player still has to pay them
    RECORD(GuildDeal, source, messageId, coins)
};

struct GuildsData {
    int64_t LastLifeRequestTimestamp = 0, LastShardsRequestTimestamp = 0;
    std::vector<GuildDeal> deals;
    std::vector<int64_t> settled;  // message ids of the last finished deals; the chat may still show them as open
    RECORD(GuildsData, LastLifeRequestTimestamp, LastShardsRequestTimestamp, deals, settled)

    GuildDeal* FindDeal(int64_t messageId);
    bool HasFinishedDeal(int64_t messageId) const;
};
