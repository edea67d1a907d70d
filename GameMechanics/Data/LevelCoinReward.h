#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"

// The coins of a won level: a random number between these two.
struct LevelCoinReward {
    ::LevelDifficulty LevelDifficulty = ::LevelDifficulty::Hard;
    int64_t MinCoins = 0;
    int64_t MaxCoins = 0;
    RECORD(LevelCoinReward, LevelDifficulty, MinCoins, MaxCoins)
};
