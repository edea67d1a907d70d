#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Model/AppStateTracker.h"
#include "Model/Save/SaveGameFile.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserModel.h"
#include "Model/Progression/ProgressionData.h"
#include "Model/UserData.h"
#include "Model/UserStateModel.h"
#include "Services/Notifications/GameNotificationsManager.h"
#include "SteppedWorld.h"
#include "TempFolder.h"
#include "Utility/Log.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {
// A device that records the notifications it should show.
struct ReminderPlatform : INotificationsPlatform {
    std::vector<GameNotification> scheduled;
    int dismissals = 0;
    std::string channel;

    void RegisterChannel(const GameNotificationChannel& newChannel) override { channel = newChannel.Id; }
    void ScheduleNotification(const GameNotification& notification) override { scheduled.push_back(notification); }
    void CancelNotification(int32_t id) override {
        std::erase_if(scheduled, [&](auto& notification) { return notification.Id == id; });
    }
    void CancelAllScheduledNotifications() override { scheduled.clear(); }
    void DismissNotification(int32_t) override {}
    void DismissAllDisplayedNotifications() override { ++dismissals; }
    std::optional<GameNotification> GetLastNotification() override { return {}; }
    void RequestPermission() override {}
    NotificationPermission PermissionStatus() override { return NotificationPermission::Allowed; }
    void OpenNotificationSettings() override {}
};

class NotificationsManager : public testing::Test {
protected:
    NotificationsManager() {
        auto platform = std::make_unique<ReminderPlatform>();
        device = platform.get();
        AppStateTracker::Instance();
        manager.StartInitialization(std::move(platform));
        world.Step(0.01f);
    }
    ~NotificationsManager() {
        UserStateModel::Instance().Unload();
        SaveGameFile::Flush();
    }
    static DateTime In(double seconds) { return TimeUtil::ConvertToLocal(DeviceClock::UtcNow()) + TimeSpan::FromSeconds(seconds); }
    std::vector<std::string> Scheduled() {
        std::vector<std::string> titles;
        for (auto& notification : device->scheduled)
            titles.push_back(notification.Title + " " + std::to_string(notification.BadgeNumber.value_or(0)));
        return titles;
    }

    TempFolder folder;
    SteppedWorld world;
    GameNotificationsManager& manager = GameNotificationsManager::Instance();
    ReminderPlatform* device;
};
}  // namespace

TEST_F(NotificationsManager, SchedulesInOrderWhenPlayerLeaves) {
    EXPECT_EQ(device->channel, "LodestonerChannel");
    GameNotificationsManager::ScheduleNotification("late", "", In(300));
    GameNotificationsManager::ScheduleNotification("early", "", In(100));
    GameNotificationsManager::ScheduleNotification("too soon", "", In(1));
    GameNotificationsManager::ScheduleNotification("", "", In(100));
    GameNotificationsManager::ScheduleNotification("between", "", In(200));
    EXPECT_TRUE(device->scheduled.empty());
    manager.OnApplicationPauseImplementation(true);
    EXPECT_EQ(Scheduled(), (std::vector<std::string>{"early 1", "between 2", "late 3"}));
    for (size_t i = 0; i < 3; ++i)
        for (size_t k = 0; k < i; ++k)
            EXPECT_NE(device->scheduled[i].Id, device->scheduled[k].Id);
    manager.OnApplicationPauseImplementation(false);
    EXPECT_TRUE(device->scheduled.empty());
    EXPECT_TRUE(manager.PendingNotifications().empty());
}

TEST_F(NotificationsManager, SchedulesImmediatelyWithoutTimeAndReportsOnce) {
    struct Listener : Trackable {
        int delivered = 0;
    } listener;
    manager.LocalNotificationDelivered.Subscribe(listener, [&listener] { ++listener.delivered; });
    manager.ScheduleNotification({.Title = "now"});
    ASSERT_EQ(device->scheduled.size(), 1u);
    for (int i = 0; i < 2; ++i)
        device->NotificationReceived.Raise(device->scheduled[0]);
    EXPECT_EQ(listener.delivered, 1);
}

TEST_F(NotificationsManager, RemindsLessOftenAfterDailyBonusUnlock) {
    auto& data = UserStateModel::Instance().Data;
    data = std::make_unique<UserData>();
    for (auto [wonLevels, count] : {std::pair{0, 13}, {1000, 5}}) {
        data->Get<ProgressionData>().wonLevel = wonLevels;
        TutorialModel::Instance().ScheduleNotifications();
        manager.OnApplicationPauseImplementation(true);
        auto isOfTheGame = [](auto& notification) { return notification.Title == Words::Translate("Tutorials/tutorial_retention_title"); };
        EXPECT_EQ(std::count_if(device->scheduled.begin(), device->scheduled.end(), isOfTheGame), count) << wonLevels;
        manager.OnApplicationPauseImplementation(false);
    }
}

TEST_F(NotificationsManager, RemindsOfCupOneHourBeforeEnd) {
    auto& data = UserStateModel::Instance().Data;
    data = std::make_unique<UserData>();
    data->Get<ProgressionData>().wonLevel = 9;
    auto& cup = SolitaireCupModel::Instance();
    for (auto [type, title] : {std::pair(1, "solitaire_cup_before_end_title"), {2, "streak_cup_before_end_title"}}) {
        int64_t end = DeviceClock::UtcNow() + 7'200'000;
        cup.OnSyncResponse(
            {Json::Parse(Compose(R"({"solitaireCup": {"unlockLevel": 9, "cupType": )", type, R"(, "endTimestamp": )", end, "}}"))});
        cup.ScheduleNotifications();
        manager.OnApplicationPauseImplementation(true);
        ASSERT_EQ(device->scheduled.size(), 1u) << title;
        EXPECT_EQ(device->scheduled[0].Title, Words::Translate(Compose("LocalNotifications/", title)));
        EXPECT_NEAR((*device->scheduled[0].DeliveryTime - In(0)).TotalSeconds(), 3600, 5);
        manager.OnApplicationPauseImplementation(false);
    }
    cup.OnSyncResponse({Json::Object()});
    cup.ScheduleNotifications();
    EXPECT_TRUE(manager.PendingNotifications().empty());
}

TEST_F(NotificationsManager, AsksModelsOnceEachTimePlayerLeaves) {
    world.onToBackground.Raise();  // there is no document yet, so no player to remind
    EXPECT_TRUE(device->scheduled.empty());
    world.onFromBackground.Raise();

    UserStateModel::Instance().Data = std::make_unique<UserData>();
    UserStateModel::Instance().Data->Get<ProgressionData>().wonLevel = 1000;
    for (int i = 0; i < 2; ++i) {
        world.onToBackground.Raise();
        auto count = device->scheduled.size();
        EXPECT_GT(count, 0u);
        for (auto& notification : device->scheduled) {
            EXPECT_GT(*notification.DeliveryTime, In(0));
            for (auto& text : {notification.Title, notification.Body})
                EXPECT_FALSE(Words::Has(text)) << text << " is a term, not its text";
        }
        world.onQuit.Raise();
        EXPECT_EQ(device->scheduled.size(), count);
        int dismissals = device->dismissals;
        world.onFromBackground.Raise();
        EXPECT_TRUE(device->scheduled.empty());
        EXPECT_GT(device->dismissals, dismissals);
    }
}
