#pragma once

#include <cstdint>
#include <string>

struct LevelSettingsInput;

// Somebody who plays on and on, with endless cards and wildcards but without boosters. What even they can't win, nobody can.
class PatientPlayer {
public:
    // What lay there in the end, in words for whoever lays out the board. Empty when the deal was won.
    static std::string FindWhatStays(const LevelSettingsInput& level, int64_t seed);
    // Empty when some deals can be won. Takes a few milliseconds, some more for a board that can't.
    static std::string FindFault(const LevelSettingsInput& level);
};
