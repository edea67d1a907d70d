#pragma once

#include "Simulation/BotSettings.h"

// Deals for players who bring Mom's Gift into a level: lucky ones, for whoever has won that often in a row. A level file has a
// list of them for each gift, and others for those who have the super copter, too.
class GiftSeeds {
public:
    static constexpr int Wanted = 10;  // for each gift, or everybody who has it would get the same deal

    // Finds those that are missing or needn't be there any more, and stores them. Says how many of each gift there are.
    static std::string Complete(int file, BotSettings settings, unsigned threads);

    // Those that players meet: hard and extra hard levels, once the gift is known well.
    static bool IsUsedBy(const LevelJourneySettings& journey, int userLevel);
    // Lets the journey use what the level files have. Its settings know each level by its place.
    static void EnterInJourney();
};
