#pragma once

#include "Simulation/BotSettings.h"

// Deals for players who bring Mom's Gift into a hard level, which stays one. A level file has a list of them for each gift, and
// others for those who have the super copter, too.
class GiftSeeds {
public:
    static constexpr int Wanted = 10;  // for each gift, or everybody who has it would get the same deal

    // Finds those that are missing or needn't be there any more, and stores them. Says how many of each gift there are.
    static std::string Complete(int userLevel, const LevelJourneySettings& journey, const BotSettings& settings, unsigned threads);
};
