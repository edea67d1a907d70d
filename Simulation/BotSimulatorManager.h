#pragma once

#include "Simulation/BotSettings.h"

// Plays a level with many seeds and finds out how few cards each can be won with. The answer doesn't depend on how many
// threads share the work.
class BotSimulatorManager {
public:
    // The best way of each seed that can be won, in the order of the seeds.
    static std::vector<BotRunStatistics> RunBotWithVersion(const std::string& levelName, const LevelSettingsInput& level,
                                                           const BotSettings& settings, unsigned threads = 0);
};
