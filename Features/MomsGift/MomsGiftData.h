#pragma once

#include "Utility/Record.h"

struct MomsGiftData {
    int32_t currentValue = 0;  // gifts that the next level gets
    RECORD(MomsGiftData, currentValue)
};
