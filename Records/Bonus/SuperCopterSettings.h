#pragma once

#include "Utility/Record.h"

// Settings of the Golden Zeppelin. After winsNeeded won levels, it helps the player in each level until the player loses one. Levels lost
// before that don't reset the count.
struct SuperCopterSettings {
    bool enabled = true;
    int32_t unlockLevel = 100, previewLevel = 35, winsNeeded = 10;
    RECORD(SuperCopterSettings, enabled, unlockLevel, previewLevel, winsNeeded)
};
