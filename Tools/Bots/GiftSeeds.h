#pragma once

#include "Simulation/BotSettings.h"

// Finds seeds of a hard level for players who bring Mom's Gift into it, so that the level stays hard. A level file has a list of seeds for
// each gift, and other lists for players who also have the super copter.
class GiftSeeds {
public:
    static constexpr int Wanted = 10;  // seeds for each gift; with only one, all players with this gift would get the same deal

    // Checks the seeds of each gift, and finds new ones if there are fewer than Wanted, or if the level has changed so that this gift needs
    // another number of cards. Saves them in the level file, and returns a text that says how many seeds each gift has.
    static std::string Complete(int userLevel, const LevelJourneySettings& journey, const BotSettings& settings, unsigned threads);
};
