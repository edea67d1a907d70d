#pragma once

#include "Utility/Record.h"

// After how many won levels the Golden Zeppelin helps the player. Lost levels in between don't reset the count.
struct SuperCopterSettings {
    bool enabled = true;
    int32_t unlockLevel = 100, previewLevel = 35, winsNeeded = 10;
    RECORD(SuperCopterSettings, enabled, unlockLevel, previewLevel, winsNeeded)
};
