#pragma once

#include "Records/Rewards/RewardSource.h"
#include "Services/Analytics/AnalyticsTracker.h"

#include <cstdint>
#include <map>
#include <string>

// What a player gets and gives, by the reason that the game tells analytics.
class Ledger {
public:
    struct Entry {
        int64_t coinsIn = 0, coinsOut = 0;
        int64_t thingsIn = 0;  // what else came, in coins
    };

    Ledger();

    const std::map<std::string, Entry>& BySource() const { return _bySource; }
    Entry Of(std::initializer_list<RewardSource> sources) const;

private:
    std::map<std::string, Entry> _bySource;
};
