#pragma once

#include "Simulation/BotSettings.h"

// Plays a level with many seeds and finds out how few cards each can be won with. The answer doesn't depend on how many
// threads share the work.
class BotSimulatorManager {
public:
    // The best way of each seed that can be won, in the order of the seeds.
    static std::vector<BotRunStatistics> RunBotWithVersion(const std::string& levelName, const LevelSettingsInput& level,
                                                           const BotSettings& settings, BroughtGift gift = {}, unsigned threads = 0);

    // New deals for whoever comes to a level with the gift that this game has: with it they need one card more than the
    // level's luckiest deal does without. Together they are won as often as the journey wants, by a player who thinks ahead.
    // Each run stops at the first that it finds, and others with new seeds follow until there are as many as wanted. Fewer
    // when there are hardly any.
    static std::vector<BotOutputData> RunBotsWithMomsGift(const std::string& levelName, const LevelConfig& config,
                                                          const BotSettings& settings, int wanted, unsigned threads = 0);
};
