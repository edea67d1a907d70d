#pragma once

#include "Utility/Record.h"

struct MomsGiftData {
    int32_t currentValue = 0;  // number of gifts for the next level
    RECORD(MomsGiftData, currentValue)
};
