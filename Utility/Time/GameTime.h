#pragma once

#include "Utility/Time/DateTime.h"

// The clock that all game rules use. It shows the server's time as soon as that is known, and
// isn't affected when the player changes the device's clock. Main thread only.
class GameTime {
public:
    static void Initialize();  // starts with the device's time, until the server's time is known
    // Sets the server's time, in milliseconds since 1970. `rtt` is how long the request for it took, in seconds.
    static void InitializeServerTime(int64_t systemTime, double rtt);
    static bool IsServerTimeInitialized() { return _isServerTimeInitialized; }
    static void SetServerTimeInitialized(bool isInitialized) { _isServerTimeInitialized = isInitialized; }

    static int64_t UtcNowTimestamp();  // milliseconds since 1970
    static DateTime UtcNow();
    static DateTime Now();  // in the device's time zone
    static DateTime GetTodayMidnightDateTime();
    // Returns the timestamp of midnight in the device's time zone, on the current UTC date. Saved days are stored as this timestamp.
    static int64_t TodayMidnightUtc();
    // Converts a time of this clock into what the device's clock will show at that time. The
    // device triggers notifications by its own clock, which may be wrong.
    static DateTime ConvertNotificationTime(int64_t utcTimestamp);

private:
    static inline bool _initialized = false, _isServerTimeInitialized = false;
    static inline double _realTimeSinceStartup = 0;
    static inline int64_t _initializedUtcNow = 0;
};
