#pragma once

#include "Records/Rewards/Reward.h"
#include "Services/Analytics/AnalyticsTracker.h"

// Tells analytics how the player's balances and items change, and what they are worth.
class CurrencyAnalyticsUtil {
public:
    static void TrackCurrencyChange(const Reward& reward, RewardSource rewardSource);
    static void TrackCurrencyChange(RewardType type, int32_t amount, int32_t duration, RewardSource rewardSource);
    static void AppendHeaderStats(AnalyticsParams& params);  // adds everything in the wallet
};
