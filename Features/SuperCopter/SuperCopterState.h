#pragma once

#include "Utility/Record.h"

struct SuperCopterState {
    int32_t Wins = 0;  // in a row
    RECORD(SuperCopterState, Wins)
};
