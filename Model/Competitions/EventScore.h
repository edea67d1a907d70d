#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// The points that this device has counted for the player in an event. The game always sends the total to the server, so a lost message
// loses no points. The score is stored with the event's id and never counts for another event.
class EventScore {
public:
    explicit constexpr EventScore(std::string_view key) : _key(key) {}

    std::optional<int32_t> Find(int64_t eventId) const;  // returns nothing if this device hasn't counted any points for the event yet
    void Set(int64_t eventId, int32_t total) const;
    void Delete() const;

private:
    std::string_view _key;
};
