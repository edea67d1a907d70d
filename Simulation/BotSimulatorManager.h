#pragma once

#include "Simulation/BotSettings.h"

// Plays a level with many seeds and finds out with how few cards each seed can be won. The result doesn't depend on the number of threads.
class BotSimulatorManager {
public:
    // Returns the best game of each seed that can be won, in the order of the seeds.
    static std::vector<BotRunStatistics> RunBotWithVersion(const std::string& levelName, const LevelSettingsInput& level,
                                                           const BotSettings& settings, BroughtGift gift = {}, unsigned threads = 0);

    // Finds new deals for players who start the level with the Mom's Gift of `config`, a bonus for won levels in a row. With the gift,
    // each deal needs one card more than the level's easiest deal needs without it. A player who thinks ahead wins these deals at
    // least as often as DesiredWinRate says. Each run stops at its first match; more runs with new seeds follow until there are as
    // many deals as wanted. Returns fewer if such deals are rare.
    static std::vector<BotOutputData> RunBotsWithMomsGift(const std::string& levelName, const LevelConfig& config,
                                                          const BotSettings& settings, int wanted, unsigned threads = 0);
};
