#pragma once

#include "Simulation/BotSettings.h"

// Finds seeds of a hard level for players who bring Mom's Gift into it, a bonus for won levels in a row, so that the level stays hard. A
// level file has a list of seeds for each level of the gift, and other lists for players who also have the super copter.
class GiftSeeds {
public:
    static constexpr int Wanted = 10;  // seeds for each gift; with only one, all players with this gift would get the same deal

    // Copies the seeds for Mom's Gift from the stored level, if everything else in it is the same as in the new one: then they still fit.
    static void CopyIfUnchanged(const LevelSettingsInput& stored, LevelSettingsInput& level);

    // Plays the seeds of each gift. Finds new ones if there are fewer than Wanted, or if they don't fit the level any more, because one
    // needs more or fewer cards than it should. Leaves a list shorter if such seeds are rare. The result doesn't depend on the seeds that
    // are replaced. `userLevel` is the level's place in the journey.
    static void Complete(LevelSettingsInput& level, const LevelJourneySettings& journey, int userLevel, const BotSettings& settings,
                         unsigned threads = 0);

    // Returns how many seeds each gift has, as a text such as "10 10 10   10 10 9". The last three are for players with the super copter.
    static std::string CountSeeds(const LevelSettingsSeeds& seeds);
};
