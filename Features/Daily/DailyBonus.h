#pragma once

#include "Utility/Record.h"

struct DailyBonus {
    int32_t CurrentDay = 1;
    int64_t LastClaimTimestamp = 0;
    int32_t ConfigOrder = 0, TotalDays = 0;
    RECORD(DailyBonus, CurrentDay, LastClaimTimestamp, ConfigOrder, TotalDays)
};
