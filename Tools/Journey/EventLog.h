#pragma once

#include "Utility/Log.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/TimeUtil.h"

#include <cstdio>

// Prints what happens to a player, one line for each event. Use it to find the reason of a difference: two runs with the same seed print
// the same.
struct EventLog {
    static inline bool IsKept = false;

    template <class... Parts>
    static void Note(const Parts&... parts) {
        if (!IsKept)
            return;
        auto now = TimeUtil::UnixTimeStampToDateTime(DeviceClock::UtcNow());
        std::printf("%02d-%02d %02d:%02d:%02d %s\n", now.Month(), now.Day(), now.Hour(), now.Minute(), now.Second(),
                    Compose(parts...).c_str());
    }
};
