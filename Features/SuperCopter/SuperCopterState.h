#pragma once

#include "Utility/Record.h"

struct SuperCopterState {
    int32_t Wins = 0;  // won levels; reset only if the player loses a level with the zeppelin
    RECORD(SuperCopterState, Wins)
};
