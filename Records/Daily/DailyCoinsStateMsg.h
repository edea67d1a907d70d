#pragma once

#include "Utility/Record.h"

// The server's settings for the free coins that players can collect every day.
struct DailyCoinsStateMsg {
    bool enabled = true;
    std::vector<std::string> enabledPlatforms = {"Android", "OSXEditor"};
    int32_t coinsAmount = 100, totalClaims = 3, refreshDurationHr = 24, unlockLevel = 2, adIndexStart = 1;
    RECORD(DailyCoinsStateMsg, enabled, enabledPlatforms, coinsAmount, totalClaims, refreshDurationHr, unlockLevel, adIndexStart)
};
