#pragma once

#include "Utility/Log.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/TimeUtil.h"

#include <cstdio>

// What happens to a player, a line each, for whoever looks for the reason of a difference. Two runs with one seed are equal.
struct Diary {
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
