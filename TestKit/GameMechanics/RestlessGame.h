#pragma once

#include "GameMechanics/Data/LevelSettings.h"

// Plays a level like an impatient player, who uses boosters while cards are still moving and copters flying,
// buys cards, and undoes all of that.
struct RestlessGame {
    // Throws if an undo doesn't restore the state before the move, or if the same moves have another result the second time.
    static void Play(LevelSettingsInput level, uint64_t seed);
};
