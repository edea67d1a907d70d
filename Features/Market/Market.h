#pragma once

#include "Records/Rewards/Reward.h"

#include <array>

// A thing on a stall.
struct MarketReward {
    int32_t id = 0;  // purchases are counted by it
    ::Reward reward;
    int32_t count = 0;      // so often each player may buy it
    std::string productId;  // of what is sold for real money
    int32_t coins = 0;      // 0: real money
    RECORD(MarketReward, id, reward, count, productId, coins)
};

struct OneMarketTemplate {
    int32_t templateId = 0;
    std::vector<MarketReward> tier1, tier2, tier3;
    RECORD(OneMarketTemplate, templateId, tier1, tier2, tier3)

    std::array<const std::vector<MarketReward>*, 3> Tiers() const { return {&tier1, &tier2, &tier3}; }
    bool IsEmpty() const { return tier1.empty() && tier2.empty() && tier3.empty(); }
};

// The server's word.
struct MarketMsg {
    int64_t id = 0, endTimestamp = 0;
    int32_t unlockLevel = 0;
    OneMarketTemplate Template;
    RECORD(MarketMsg, id, endTimestamp, unlockLevel, Template)
};

struct Market {
    int64_t id = 0, endTimestamp = 0;
    bool shown = false;
    int32_t unlockLevel = 0;
    std::vector<int32_t> boughtOffers;  // an id for each purchase
    RECORD(Market, id, endTimestamp, shown, unlockLevel, boughtOffers)

    OneMarketTemplate Template;  // not saved
};

inline void TakeSettings(Market& market, const MarketMsg& message) {
    market.unlockLevel = message.unlockLevel;
    market.Template = message.Template;
}
