#include "Utility/Time/GameTime.h"

#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/TimeUtil.h"

void GameTime::Initialize() {
    _initializedUtcNow = DeviceClock::UtcNow();
    _realTimeSinceStartup = DeviceClock::SecondsSinceStart();
    _initialized = true;
}

void GameTime::InitializeServerTime(int64_t systemTime, double rtt) {
    _initializedUtcNow = systemTime;
    _realTimeSinceStartup = DeviceClock::SecondsSinceStart() + rtt * 0.5;
    _initialized = _isServerTimeInitialized = true;
}

int64_t GameTime::UtcNowTimestamp() {
    if (!_initialized)
        return DeviceClock::UtcNow();
    return _initializedUtcNow + static_cast<int64_t>((DeviceClock::SecondsSinceStart() - _realTimeSinceStartup) * 1000);
}

DateTime GameTime::UtcNow() { return TimeUtil::UnixTimeStampToDateTime(UtcNowTimestamp()); }
DateTime GameTime::Now() { return TimeUtil::ConvertToLocal(UtcNowTimestamp()); }
DateTime GameTime::GetTodayMidnightDateTime() { return UtcNow().Date(); }
int64_t GameTime::TodayMidnightUtc() { return TimeUtil::ToUnixTimestamp(GetTodayMidnightDateTime()); }
DateTime GameTime::ConvertNotificationTime(int64_t utcTimestamp) {
    return TimeUtil::ConvertToLocal(DeviceClock::UtcNow() + (utcTimestamp - UtcNowTimestamp()));
}
