#pragma once

#include "Utility/Record.h"
#include "Utility/Time/DateTime.h"

struct LocalDateTime {
    int32_t Day = 1, Month = 1, Year = 1970;
    RECORD(LocalDateTime, Day, Month, Year)
    DateTime ToDateTime() const { return {Year, Month, Day}; }
};
