#include "Server/TamperProofClock.h"

#include "Server/Database.h"
#include "Utility/Guard.h"
#include "Utility/Record.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/Millis.h"

#include <algorithm>

namespace {
constexpr int64_t GameReleaseTime = 1'796'083'200'000;  // in December 2026; a clock that shows an earlier time is wrong
constexpr int64_t MaxTimeAway = 50 * 365 * Millis::Day;

// The time that was stored last, and what the device's clocks showed then.
struct Moment {
    int64_t now = GameReleaseTime, device = GameReleaseTime, sinceBoot = 0;
    std::string boot;
    bool isSure = false;  // see TamperProofClock::_isSure
    RECORD(Moment, now, device, sinceBoot, boot, isSure)
};

// Returns whether the time from `from` to `to` can have passed. If not, one of the two is wrong, such as the year 2000 after an empty
// battery, or 2099.
bool CanHavePassed(int64_t from, int64_t to) { return from >= GameReleaseTime && from <= to && to - from < MaxTimeAway; }
}  // namespace

// Finds out what time it is when the server starts. If the device wasn't restarted since the last time was stored, adds the uptime since
// then. Otherwise, or if the last time is unsure, uses the device's clock, unless that is obviously wrong.
TamperProofClock::TamperProofClock(Database& database) : _database(database) {
    database.MakeTables("CREATE TABLE IF NOT EXISTS clock(id INTEGER PRIMARY KEY, moment TEXT)");
    Moment last;
    for (auto& row : database.Query("SELECT moment FROM clock")) {
        bool isRead = Guard("the server's clock", [&] { last = FromJson<Moment>(row["moment"].AsText()); });
        if (!isRead)
            last = {};
    }

    int64_t deviceTime = DeviceClock::UtcNow();
    int64_t sinceBoot = DeviceClock::SinceBoot();
    int64_t now = last.now;
    bool isSameBoot = !last.boot.empty() && last.boot == DeviceClock::Boot();
    if (isSameBoot)
        now += std::max<int64_t>(0, sinceBoot - last.sinceBoot);  // a script can let time pass faster, so the difference may be negative

    // If the device's clock was wrong after the last restart, `now` is too early. The clock may have been corrected since.
    bool wasDeviceClockWrong = !last.isSure;
    bool needsDeviceClock = !isSameBoot || wasDeviceClockWrong;
    if (needsDeviceClock) {
        if (CanHavePassed(now, deviceTime)) {  // the device's clock is later than the last time, so it seems to be right
            now = deviceTime;
        } else if (!isSameBoot && CanHavePassed(last.device, deviceTime)) {  // it is wrong, but has gone on since the last time
            now += deviceTime - last.device;
            _isSure = last.isSure;  // an earlier error stays
        } else {  // the device's clock can't help: continue from the last time, and try again at the next start
            _isSure = false;
        }
    }
    _deviceStartTime = now - sinceBoot;
}

int64_t TamperProofClock::Now() const { return _deviceStartTime + DeviceClock::SinceBoot(); }

// Stores the time, from which the clock continues when the server starts again.
void TamperProofClock::StoreTime() const {
    Moment moment{Now(), DeviceClock::UtcNow(), DeviceClock::SinceBoot(), DeviceClock::Boot(), _isSure};
    _database.Query("INSERT OR REPLACE INTO clock(id, moment) VALUES(1, ?)", {ToJson(moment)});
}
