#pragma once

#include "Utility/Record.h"

struct DailyCoinsState {
    int64_t lastClaimTimestamp = 0;
    int32_t index = 0;  // of the next claim
    RECORD(DailyCoinsState, lastClaimTimestamp, index)
};
