#pragma once

#include "Utility/Time/DateTime.h"

// The one clock of all game rules: the server's, as soon as it has told us. A change of the device's clock doesn't touch
// it. Main thread only.
class GameTime {
public:
    static void Initialize();  // by the device, until the server has spoken
    // The server's time, and how long the request for it took.
    static void InitializeServerTime(int64_t systemTime, double rtt);
    static bool IsServerTimeInitialized() { return _isServerTimeInitialized; }
    static void SetServerTimeInitialized(bool isInitialized) { _isServerTimeInitialized = isInitialized; }

    static int64_t UtcNowTimestamp();  // milliseconds since 1970
    static DateTime UtcNow();
    static DateTime Now();  // where the player is
    static DateTime GetTodayMidnightDateTime();
    // When the player's clock shows midnight of the current UTC date. Days are stored as this.
    static int64_t TodayMidnightUtc();
    // What the device shows by then: it reminds by its own clock, which may be wrong.
    static DateTime ConvertNotificationTime(int64_t utcTimestamp);

private:
    static inline bool _initialized = false, _isServerTimeInitialized = false;
    static inline double _realTimeSinceStartup = 0;
    static inline int64_t _initializedUtcNow = 0;
};
