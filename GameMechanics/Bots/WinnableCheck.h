#pragma once

#include <cstdint>
#include <string>

struct LevelSettingsInput;

// Tests whether a level can be won at all: plays on and on with unlimited cards and wildcards, but without boosters. A level that it
// can't win can't be won by any player.
class WinnableCheck {
public:
    // Plays one deal. Returns a text that names what was left on the table, for the designer of the level; empty if the deal was won.
    static std::string DescribeLeftovers(const LevelSettingsInput& level, int64_t seed);
    // Returns a fault for the designer of the level, or an empty text if some deals can be won. Takes a few milliseconds, and
    // longer for a level that can't be won.
    static std::string FindFault(const LevelSettingsInput& level);
};
