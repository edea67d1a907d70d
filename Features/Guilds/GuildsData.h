#pragma once

#include "Utility/Record.h"

struct GuildsData {
    int64_t LastLifeRequestTimestamp = 0, LastShardsRequestTimestamp = 0;
    RECORD(GuildsData, LastLifeRequestTimestamp, LastShardsRequestTimestamp)
};
