#pragma once

#include "GameMechanics/Bots/WinRateBotExecutor.h"
#include "GameMechanics/Data/LevelConfig.h"

// How often a simulated player wins a level, and averages of its games.
struct WinRate {
    int runs = 0, wins = 0;
    double taps = 0, draws = 0, choices = 0, longestRun = 0;  // averages of all games
    double idleDraws = 0;  // share of the draws after which no card could be played
    int idleDrawsInRow = 0;  // the most such draws in a row in any game

    double Percent() const { return runs ? wins * 100.0 / runs : 0; }
};

class WinRateSimulationManager {
public:
    // Plays the level totalRuns times, each time with one of the level's own seeds, or always with config.Seed if that is set. The
    // result doesn't depend on the number of threads.
    static WinRate RunWinRateTest(const std::string& levelName, const LevelConfig& config, WinRateBotType player, int totalRuns,
                                  unsigned threads = 0);
};
