#pragma once

#include "GameMechanics/Data/LevelSettings.h"

// Plays a level like an impatient player, who doesn't wait for animations: plays cards, uses boosters, buys cards, and undoes moves.
struct RestlessGame {
    // Throws if an undo doesn't restore the state before the move, or if playing the same moves again has another result.
    static void Play(LevelSettingsInput level, uint64_t seed);
};
