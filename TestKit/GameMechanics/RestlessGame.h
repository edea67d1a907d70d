#pragma once

#include "GameMechanics/Data/LevelSettings.h"

// Somebody with quick fingers, who uses boosters while cards still come and copters fly, buys cards, and takes all that back.
struct RestlessGame {
    // Throws when something isn't as it was before, or when the same moves lead elsewhere the second time.
    static void Play(LevelSettingsInput level, uint64_t seed);
};
