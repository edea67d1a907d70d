#pragma once

#include "GameMechanics/Data/LevelDifficulty.h"

// The coins for a won level: a random number from MinCoins to MaxCoins.
struct LevelCoinReward {
    ::LevelDifficulty LevelDifficulty = ::LevelDifficulty::Hard;
    int64_t MinCoins = 0;
    int64_t MaxCoins = 0;
    RECORD(LevelCoinReward, LevelDifficulty, MinCoins, MaxCoins)
};
