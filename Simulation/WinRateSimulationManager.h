#pragma once

#include "GameMechanics/Bots/WinRateBotExecutor.h"
#include "GameMechanics/Data/LevelConfig.h"

// How often a simple player wins a level, and what his games are like.
struct WinRate {
    int runs = 0, wins = 0;
    double taps = 0, draws = 0, choices = 0, longestRun = 0;  // of an average game
    double idleDraws = 0;  // the share of draws after which nothing fits
    int idleDrawsInRow = 0;  // at most

    double Percent() const { return runs ? wins * 100.0 / runs : 0; }
};

class WinRateSimulationManager {
public:
    // Plays so many games, each with one of the level's own seeds. The answer doesn't depend on the threads.
    static WinRate RunWinRateTest(const std::string& levelName, const LevelConfig& config, WinRateBotType player, int totalRuns,
                                  unsigned threads = 0);
};
