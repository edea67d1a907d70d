#pragma once

#include "Engine/Routines/Routine.h"

// Goes along with all that home shows by itself, as somebody who has time: follows each hint, reads each popup and leaves it.
struct AutoBotHomePlayer {
    // Until nothing comes any more. Throws when something can't be left, or touches stay off.
    static Routine SeeNews();
};
