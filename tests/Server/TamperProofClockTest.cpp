#include "Server/TamperProofClock.h"

#include "Server/Database.h"
#include "Server/GameServer.h"
#include "TempFolder.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/Millis.h"

#include <gtest/gtest.h>

#include <vector>

namespace {
constexpr int64_t Day = Millis::Day, Begin = 1'800'000'000'000;
constexpr int64_t Year2000 = 946'684'800'000 - Begin, GameReleaseTime = 1'796'083'200'000 - Begin, Year2099 = 4'070'908'800'000 - Begin;

struct Start {
    int64_t after;         // since the last start
    int64_t error = 0;     // of the device's clock
    bool isNew = false;    // the device was restarted, too
};
struct Story {
    const char* name;
    std::vector<Start> starts;
    std::vector<int64_t> times;  // expected times of the clock, one for each start
};
}  // namespace

TEST(TamperProofClock, ContinuesAfterDeviceClockChanges) {
    const Story stories[] = {
        {"right", {{0}, {Day / 2}, {Day / 2, 0, true}, {180 * Day, 0, true}}, {0, Day / 2, Day, 181 * Day}},
        {"set ahead, and back", {{0}, {Day, 60 * Day}, {Day}, {Day, 0, true}}, {0, Day, 2 * Day, 3 * Day}},
        {"set back, and right again", {{0}, {Day, -60 * Day}, {Day}, {Day, 0, true}}, {0, Day, 2 * Day, 3 * Day}},
        {"ahead after a restart: who knows how long that was",
         {{0}, {Day, 60 * Day, true}, {Day}, {Day, 0, true}, {Day, 0, true}},
         {0, 61 * Day, 62 * Day, 63 * Day, 64 * Day}},
        {"an empty battery", {{0}, {Day, Year2000, true}, {Day, Year2000}, {Day}, {Day, 60 * Day}}, {0, 0, Day, 3 * Day, 4 * Day}},
        {"2099 after a restart", {{0}, {Day, Year2099, true}, {Day}}, {0, 0, 2 * Day}},
        {"two restarts with a clock behind",
         {{0}, {Day, -9 * Day, true}, {Day, -9 * Day, true}, {Day}, {Day, 60 * Day}},
         {0, 0, Day, 3 * Day, 4 * Day}},
        {"an empty battery at the first start", {{0, Year2000}, {Day}, {Day, 60 * Day}}, {GameReleaseTime, Day, 2 * Day}},
        {"a first start behind", {{0, -9 * Day}, {Day}, {Day, 0, true}}, {-9 * Day, -8 * Day, 2 * Day}},
    };
    for (auto& [name, starts, times] : stories) {
        SCOPED_TRACE(name);
        Database database(":memory:");
        int64_t passed = 0;
        for (size_t i = 0; i < starts.size(); ++i) {
            DeviceClock::AdvanceTime(starts[i].after);
            passed += starts[i].after;
            DeviceClock::FreezeAt(Begin + passed + starts[i].error);
            if (starts[i].isNew)
                DeviceClock::Reboot();
            TamperProofClock clock(database);
            EXPECT_EQ(clock.Now() - Begin, times[i]) << "start " << i;
            clock.StoreTime();
        }
    }
    DeviceClock::FreezeAt(0);
}

TEST(TamperProofClock, BeginsAnewWhenItsRowIsDamaged) {
    Database database(":memory:");
    TamperProofClock(database).StoreTime();
    database.Run("UPDATE clock SET moment = substr(moment, 1, 20)");
    EXPECT_NEAR(static_cast<double>(TamperProofClock(database).Now()), static_cast<double>(DeviceClock::UtcNow()), 1000);
}

TEST(TamperProofClock, IsUsedOnlyOnPlayersDeviceAndForgetsMovedTime) {
    for (bool isOnPlayersDevice : {true, false}) {
        TempFolder folder;
        auto ask = [&](int64_t device) {
            DeviceClock::FreezeAt(device);
            GameServer server({.folder = folder.path, .isOnPlayersDevice = isOnPlayersDevice});
            auto logIn = [&] {
                auto answer =
                    server.Answer({.method = "POST", .path = "/login", .body = "{}", .headers = {{"Content-Type", "application/json"}}});
                return Json::Parse(answer.body)["serverClock"]["currentTime"].AsInteger();
            };
            auto now = logIn();
            server.MoveClock(30 * Day);
            EXPECT_EQ(logIn(), now + 30 * Day);
            return now;
        };
        EXPECT_EQ(ask(Begin), Begin);
        EXPECT_EQ(ask(Begin + 60 * Day), isOnPlayersDevice ? Begin : Begin + 60 * Day);
    }
    DeviceClock::FreezeAt(0);
}
