#pragma once

#include "Utility/Record.h"

struct SuperCopterState {
    int32_t Wins = 0;  // won levels; only a loss with the zeppelin resets them
    RECORD(SuperCopterState, Wins)
};
