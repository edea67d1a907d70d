#pragma once

#include "Simulation/BotSettings.h"

// Finds seeds of a hard level for players who bring Mom's Gift into it, so that the level stays hard. A level file has a list of seeds for
// each gift, and other lists for players who also have the super copter.
class GiftSeeds {
public:
    static constexpr int Wanted = 10;  // seeds for each gift; with only one, all players with this gift would get the same deal

    // Replaces the seeds of each gift that has fewer than Wanted, or whose seeds need another number of cards than the level now wants for
    // a gift (GetMomsGiftIdealDeckSize). Saves the new ones in the level file. Returns as text how many seeds each gift has.
    static std::string Complete(int userLevel, const LevelJourneySettings& journey, const BotSettings& settings, unsigned threads);
};
