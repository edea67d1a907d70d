#pragma once

#include "Simulation/BotSettings.h"

// Plays a level with many seeds and finds out with how few cards each can be won. The result doesn't depend on the number of threads.
class BotSimulatorManager {
public:
    // Returns the best game of each seed that can be won, in the order of the seeds.
    static std::vector<BotRunStatistics> RunBotWithVersion(const std::string& levelName, const LevelSettingsInput& level,
                                                           const BotSettings& settings, BroughtGift gift = {}, unsigned threads = 0);

    // Finds new deals for players who come to a level with the gift in `config`. With the gift, each deal needs one card more
    // than the level's luckiest deal needs without it. A player who thinks ahead wins them at least as often as the journey
    // wants. Each run stops at its first match; more runs with new seeds follow until there are as many deals as wanted.
    // Returns fewer if such deals are rare.
    static std::vector<BotOutputData> RunBotsWithMomsGift(const std::string& levelName, const LevelConfig& config,
                                                          const BotSettings& settings, int wanted, unsigned threads = 0);
};
