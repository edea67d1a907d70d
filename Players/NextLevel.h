#pragma once

#include "GameMechanics/Data/PowerUpLevelInfo.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/FunctionRef.h"
#include "Utility/Random/Random.h"

// The next level of the journey, from the moment when it begins until all models know how it has ended.
struct NextLevel {
    std::vector<PowerUpLevelInfo> powerUps;
    FunctionRef<void()> pass;  // the time until the table is dealt
    FunctionRef<LevelEndResultState(SolitaireEngine&, LevelConfig&)> play;  // initializes the engine, and says how it has ended

    LevelEndResultState Play(FreeRandom& random) const;
};
