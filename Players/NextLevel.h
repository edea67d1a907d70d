#pragma once

#include "GameMechanics/Data/PowerUpLevelInfo.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/FunctionRef.h"
#include "Utility/Random/Random.h"

// Plays the next level of the journey without a screen, from its start until all models have processed the result.
struct NextLevel {
    // Takes a power-up of each kind that the player owns out of the wallet. They come back if the level doesn't use them.
    static std::vector<PowerUpLevelInfo> TakePowerUps();

    std::vector<PowerUpLevelInfo> powerUps;
    FunctionRef<void()> pass;  // called after the start of the level; lets the time pass until the cards are dealt
    // Initialises the engine, plays the level and returns the result.
    FunctionRef<LevelEndResultState(SolitaireEngine&, LevelConfig&)> play;

    LevelEndResultState Play(FreeRandom& random) const;
};
