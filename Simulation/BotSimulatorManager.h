#pragma once

#include "Simulation/BotSettings.h"

// Plays a level with many seeds and finds out how few cards each can be won with. The answer doesn't depend on how many
// threads share the work.
class BotSimulatorManager {
public:
    // The best way of each seed that can be won, in the order of the seeds.
    static std::vector<BotRunStatistics> RunBotWithVersion(const std::string& levelName, const LevelSettingsInput& level,
                                                           const BotSettings& settings, BroughtGift gift = {}, unsigned threads = 0);

    // New deals for players who bring this gift: with it they need one card more than the level's luckiest deal does without.
    // Each run stops at the first that it finds, and others with new seeds follow until there are as many as wanted. Fewer
    // when there are hardly any.
    static std::vector<BotOutputData> RunBotsWithMomsGift(const std::string& levelName, const LevelSettingsInput& level,
                                                          const BotSettings& settings, BroughtGift gift, int wanted, unsigned threads = 0);
};
