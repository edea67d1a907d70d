#pragma once

#include "JourneyPlayer.h"

// What becomes of one player's purse, try after try: with losses, a level that is killed in play, a restart, and then two
// weeks of coming back.
struct Purse {
    // False: something got lost on the way, or was given twice.
    static bool Show(int levels, uint64_t seed);
};
