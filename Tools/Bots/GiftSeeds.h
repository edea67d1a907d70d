#pragma once

#include "Simulation/BotSettings.h"

// Finds seeds of a hard level for players who bring Mom's Gift into it, so that the level stays hard. A level file has a list of seeds for
// each gift, and other lists for players who also have the super copter.
class GiftSeeds {
public:
    static constexpr int Wanted = 10;  // for each gift; with a single one, all players who have this gift would get the same deal

    // Finds a new list for each gift that has fewer seeds than Wanted, or seeds that don't fit the usual ones any more, and changes the
    // level file. Returns as text how many seeds each gift has.
    static std::string Complete(int userLevel, const LevelJourneySettings& journey, const BotSettings& settings, unsigned threads);
};
