#pragma once

#include "Records/Rewards/Reward.h"

#include <array>

// An item that the market sells.
struct MarketReward {
    int32_t id = 0;  // identifies the item when purchases are counted
    ::Reward reward;
    int32_t count = 0;      // how often each player may buy it
    std::string productId;  // only for an item that is sold for real money
    int32_t coins = 0;      // the price; 0 for an item that is sold for real money
    RECORD(MarketReward, id, reward, count, productId, coins)
};

struct OneMarketTemplate {
    int32_t templateId = 0;
    std::vector<MarketReward> tier1, tier2, tier3;
    RECORD(OneMarketTemplate, templateId, tier1, tier2, tier3)

    std::array<const std::vector<MarketReward>*, 3> Tiers() const { return {&tier1, &tier2, &tier3}; }
    bool IsEmpty() const { return tier1.empty() && tier2.empty() && tier3.empty(); }
};

// The event as the server sends it.
struct MarketMsg {
    int64_t id = 0, endTimestamp = 0;
    int32_t unlockLevel = 0;
    OneMarketTemplate Template;
    RECORD(MarketMsg, id, endTimestamp, unlockLevel, Template)
};

// The event as it is saved for the player.
struct Market {
    int64_t id = 0, endTimestamp = 0;
    bool shown = false;
    int32_t unlockLevel = 0;
    std::vector<int32_t> boughtOffers;  // the item's id, for each purchase
    RECORD(Market, id, endTimestamp, shown, unlockLevel, boughtOffers)

    OneMarketTemplate Template;  // not saved
};

inline void ApplySettings(Market& market, const MarketMsg& message) {
    market.unlockLevel = message.unlockLevel;
    market.Template = message.Template;
}
