#pragma once

#include "Utility/Record.h"

// After how many wins the golden zeppelin comes along.
struct SuperCopterSettings {
    bool enabled = true;
    int32_t unlockLevel = 100, previewLevel = 35, winsNeeded = 10;
    RECORD(SuperCopterSettings, enabled, unlockLevel, previewLevel, winsNeeded)
};
