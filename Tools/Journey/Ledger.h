#pragma once

#include "GameMechanics/Data/RewardType.h"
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
        int64_t thingsIn = 0;    // what else came, in coins
        int32_t albumPieces = 0;
    };

    Ledger();

    const std::map<std::string, Entry>& BySource() const { return _books.bySource; }
    Entry Of(std::initializer_list<RewardSource> sources) const;
    // All that ever came, without what went.
    int64_t Balance(RewardType type) const;

private:
    struct Books {
        std::map<std::string, Entry> bySource;
        std::map<std::string, int64_t> balances;  // by kind
    };
    class Bookkeeper;

    Books _books;
};
