#pragma once

#include "Utility/Log.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/TimeUtil.h"

#include <cstdio>

// Prints everything that happens to a player, one line for each event. To find the reason for an error, repeat the run with the same seed,
// which prints the same lines.
struct EventLog {
    static inline bool IsEnabled = false;

    template <class... Parts>
    static void AddEntry(const Parts&... parts) {
        if (!IsEnabled)
            return;
        auto now = TimeUtil::UnixTimeStampToDateTime(DeviceClock::UtcNow());
        std::printf("%02d-%02d %02d:%02d:%02d %s\n", now.Month(), now.Day(), now.Hour(), now.Minute(), now.Second(),
                    Compose(parts...).c_str());
    }
};
