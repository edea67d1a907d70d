#include "Utility/Time/GameTime.h"

#include "Utility/Time/TimeUtil.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace {
std::atomic<int64_t> ahead = 0;

// Goes on while the device sleeps, where it can: lives fill up under a closed lid too.
double MonotonicSeconds() {
#if defined(CLOCK_BOOTTIME)
    timespec now{};
    if (clock_gettime(CLOCK_BOOTTIME, &now) == 0)
        return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
#endif
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
const double start = MonotonicSeconds();
}  // namespace

int64_t DeviceClock::UtcNow() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + ahead;
}

double DeviceClock::SecondsSinceStart() { return MonotonicSeconds() - start + static_cast<double>(ahead) / 1000; }

void DeviceClock::SetAhead(int64_t milliseconds) { ahead = milliseconds; }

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
DateTime GameTime::ConvertNotificationTime(int64_t utcTimestamp) { return TimeUtil::ConvertToLocal(utcTimestamp); }
