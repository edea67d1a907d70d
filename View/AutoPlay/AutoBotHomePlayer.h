#pragma once

#include "Engine/Routines/Routine.h"

// Plays the home screen by itself, like a player who reads everything: follows each hint, and reads and closes
// each popup that opens.
struct AutoBotHomePlayer {
    // Returns when nothing new has appeared for some seconds. Throws if a popup can't be closed, or if taps stay disabled.
    static Routine TapUntilIdle();
};
