#pragma once

#include "PlayerHistory.h"

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

// Records gifts that may be given only once.
class Receipts final : public PlayerHistory {
public:
    // Records a gift. `what`, `event` and `part` identify it. Throws if the player has got the same gift before.
    void AddReceipt(std::string_view what, int64_t event, int64_t part = 0);

    void Confirm() override;
    void DropUnconfirmed() override;
    std::shared_ptr<const void> Snapshot() override;
    void RestoreSnapshot(const void* snapshot) override;

private:
    using Entry = std::tuple<std::string, int64_t, int64_t>;
    using Entries = std::set<Entry>;
    Entries _entries;
    std::vector<Entry> _unconfirmed;
    std::shared_ptr<const Entries> _copy;  // of _entries, for Snapshot(); null after a change
};
