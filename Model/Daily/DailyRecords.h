#pragma once

#include "Utility/Record.h"

// The rewards for coming back, as saved.

struct DailyBonus {
    int32_t CurrentDay = 1;
    int64_t LastClaimTimestamp = 0;
    int32_t ConfigOrder = 0, TotalDays = 0;
    RECORD(DailyBonus, CurrentDay, LastClaimTimestamp, ConfigOrder, TotalDays)
};

struct DailyCoinsState {
    int64_t lastClaimTimestamp = 0;
    int32_t index = 0;
    RECORD(DailyCoinsState, lastClaimTimestamp, index)
};
