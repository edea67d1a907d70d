#pragma once

#include "GameMechanics/Data/RewardType.h"
#include "Memory.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Analytics/AnalyticsTracker.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// What a player gets and gives, by the reason that the game tells analytics.
class Ledger final : public Memory {
public:
    struct Entry {
        int64_t coinsIn = 0, coinsOut = 0;
        int64_t thingsIn = 0;    // what else came, in coins
        int32_t albumPieces = 0;
    };

    Ledger();

    const std::map<std::string, Entry>& BySource() const { return _books.bySource; }
    Entry Of(std::initializer_list<RewardSource> sources) const;
    int CountAlbumPieces() const;  // won; those for scraps don't count
    // All that ever came, without what went.
    int64_t Balance(RewardType type) const;
    const std::map<std::string, int>& Purchases() const { return _books.purchases; }
    void SetIsClosed(bool isClosed) { _books.isClosed = isClosed; }  // while somebody else plays

    void Keep() override { KeepUntil(INT64_MAX); }
    void KeepUntil(int64_t save) override;
    bool IsOfPurse() const override { return true; }
    void Forget() override { _books.news.clear(); }
    std::shared_ptr<const void> Page() override;
    void TurnBackTo(const void* page) override;

private:
    struct Change {
        std::string source, type, purchase;
        int64_t amount = 0, value = 0;
        int64_t lastSave = 0;  // its number, when this happened
    };
    struct Books {
        std::map<std::string, Entry> bySource;
        std::map<std::string, int64_t> balances;  // by kind
        std::map<std::string, int> purchases;     // by the store's id of each: so often it was granted
        std::vector<Change> news;                 // that may be forgotten
        bool isClosed = false;
    };
    class Bookkeeper;

    Books _books;
    std::shared_ptr<const Books> _page;  // of them; null since a change
};
