#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// What a player has collected in an event so far, as this device counts it. The server is told the total, too, so a message
// that got lost takes nothing away. Kept with the event's id: that of another event never counts for this one.
class EventScore {
public:
    explicit constexpr EventScore(std::string_view key) : _key(key) {}

    std::optional<int32_t> Find(int64_t eventId) const;  // nothing counted here yet
    void Set(int64_t eventId, int32_t total) const;

private:
    std::string_view _key;
};
