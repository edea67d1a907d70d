#pragma once

#include "Memory.h"

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

// What may be given only once, and has been.
class Receipts final : public Memory {
public:
    // A part of an event, say. Throws when the player got it before.
    void Enter(std::string_view what, int64_t event, int64_t part = 0);

    void Keep() override { _news.clear(); }
    void Forget() override;

private:
    using Entry = std::tuple<std::string, int64_t, int64_t>;
    std::set<Entry> _entries;
    std::vector<Entry> _news;
};
