#pragma once

#include "GameMechanics/Data/LevelJourneySettings.h"

// The coins of a won level lie between these; the level draws them.
struct LevelCoinReward {
    ::LevelDifficulty LevelDifficulty = ::LevelDifficulty::Hard;
    int64_t MinCoins = 0;
    int64_t MaxCoins = 0;
    RECORD(LevelCoinReward, LevelDifficulty, MinCoins, MaxCoins)
};
