#include "Services/Notifications/GameNotificationsManager.h"

#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"

#include <algorithm>
#include <stdexcept>

namespace {
class DesktopNotifications final : public INotificationsPlatform {
public:
    void RegisterChannel(const GameNotificationChannel&) override {}
    void ScheduleNotification(const GameNotification& notification) override { _scheduled.push_back(notification); }
    void CancelNotification(int32_t id) override {
        std::erase_if(_scheduled, [&](auto& notification) { return notification.Id == id; });
    }
    void CancelAllScheduledNotifications() override { _scheduled.clear(); }
    void DismissNotification(int32_t) override {}
    void DismissAllDisplayedNotifications() override {}
    std::optional<GameNotification> GetLastNotification() override { return {}; }
    void RequestPermission() override {}
    NotificationPermission PermissionStatus() override { return NotificationPermission::Allowed; }
    void OpenNotificationSettings() override {}
    bool HasSettings() const override { return false; }

private:
    std::vector<GameNotification> _scheduled;
};
}  // namespace

std::unique_ptr<INotificationsPlatform> CreateNotificationsPlatform() { return std::make_unique<DesktopNotifications>(); }

INotificationsPlatform& GameNotificationsManager::Platform() {
    if (!_platform)
        throw std::logic_error("Must call Initialize() first.");
    return *_platform;
}

// Connects to the notifications of the device, and asks the player for permission to show them.
void GameNotificationsManager::StartInitialization(std::unique_ptr<INotificationsPlatform> platform) {
    if (Initialized())
        return;

    _platform = std::move(platform);
    GameNotificationChannel channel{std::string(AndroidDefaultChannel), "Default Game Channel", "Generic notifications"};
    LogInfo(Compose("channel ", channel.Id, " ", channel.Name));
    _platform->RegisterChannel(channel);
    _platform->NotificationReceived.Subscribe(*this, &GameNotificationsManager::OnNotificationReceived);
    StartRoutine(AskForPermission());
}

Routine GameNotificationsManager::AskForPermission() {
    _platform->RequestPermission();
    co_await Until([this] { return _platform->PermissionStatus() != NotificationPermission::RequestPending; });
    OnApplicationPauseImplementation(/*paused=*/false);  // removes the notifications of the last run of the game
}

void GameNotificationsManager::ScheduleNotification(std::string_view title, std::string_view body, DateTime deliveryTime) {
    Instance().ScheduleNotification({.Title = std::string(title), .Body = std::string(body), .DeliveryTime = deliveryTime});
}

void GameNotificationsManager::RemindAt(int64_t timestamp, std::string_view title, std::string_view body,
                                        const std::vector<std::string>& values) {
    auto bodyText = Words::Translate(body);
    if (!values.empty())
        bodyText = StringExtensions::SwapPlaceholders(bodyText, values);
    auto titleText = title.empty() ? std::string() : Words::Translate(title);
    ScheduleNotification(titleText, bodyText, GameTime::ConvertNotificationTime(timestamp));
}

// Adds a notification. One with a delivery time stays in the list until the player leaves the game: PassPendingToDevice() then passes it on
// to the device. One without a time is passed on at once.
void GameNotificationsManager::ScheduleNotification(GameNotification notification) {
    auto& platform = Platform();
    if (notification.Title.empty() && notification.Body.empty()) {
        LogError("Title & Body are empty!");
        return;
    }

    if (!notification.Id) {
        ++_lastId;
        notification.Id = _lastId;
    }
    if (!notification.DeliveryTime) {
        platform.ScheduleNotification(notification);
        notification.Scheduled = true;
    }
    _pending.push_back(std::move(notification));  // OnNotificationReceived looks for it there when it is delivered
}

void GameNotificationsManager::CancelNotification(int32_t id) {
    Platform().CancelNotification(id);
    std::erase_if(_pending, [&](auto& notification) { return notification.Id == id; });
}

void GameNotificationsManager::CancelAllNotifications() {
    if (!Initialized()) {
        LogError("Must call Initialize() first.");
        return;
    }
    _platform->CancelAllScheduledNotifications();
    _pending.clear();
}

// The device only shows notifications while the player is away. So passes them on when the player leaves the game, and removes them when
// the player returns.
void GameNotificationsManager::OnApplicationPauseImplementation(bool paused) {
    if (!Initialized())
        return;

    _inForeground = !paused;
    if (paused) {
        PassPendingToDevice();
    } else {
        CancelAllNotifications();
        _platform->DismissAllDisplayedNotifications();
    }
}

// Passes all notifications that are still waiting on to the device, the earliest first. Drops those whose time is over or comes in
// less than two seconds.
void GameNotificationsManager::PassPendingToDevice() {
    // Notifications without a delivery time were passed on as soon as they were created. They are marked as scheduled, so this keeps them.
    auto soon = TimeUtil::ConvertToLocal(DeviceClock::UtcNow()) + MinimumNotificationTime;
    std::erase_if(_pending, [&](auto& notification) { return !notification.Scheduled && notification.DeliveryTime < soon; });
    std::stable_sort(_pending.begin(), _pending.end(), [](auto& a, auto& b) {
        if (a.DeliveryTime && b.DeliveryTime)
            return *a.DeliveryTime < *b.DeliveryTime;
        return a.DeliveryTime.has_value() && !b.DeliveryTime;  // notifications without a time are at the end
    });

    // The device shows this number on the game's icon when the notification is delivered.
    int32_t badge = 0;
    for (auto& notification : _pending) {
        if (notification.Scheduled)
            continue;
        ++badge;
        notification.BadgeNumber = badge;
        _platform->ScheduleNotification(notification);
        notification.Scheduled = true;
    }
}

// The device has delivered a notification. If the game is open, removes it from the list and notifies the screens.
void GameNotificationsManager::OnNotificationReceived(const GameNotification& deliveredNotification) {
    auto pending =
        std::find_if(_pending.begin(), _pending.end(), [&](auto& notification) { return notification.Id == deliveredNotification.Id; });
    if (!_inForeground || pending == _pending.end())
        return;

    auto notification = std::move(*pending);
    _pending.erase(pending);
    LocalNotificationDelivered.Raise(notification);
}

void GameNotificationsManager::TrackNotificationPermission() {
    if (!Initialized())
        return;
    auto status = NameOf(_platform->PermissionStatus());
    AnalyticsTracker::SetUserProperty("notificationPermission", status);
    AnalyticsTracker::LogEvent("NotificationPermission", {{"status", status}, {"fromSettings", false}});
}

bool GameNotificationsManager::AreNotificationsEnabled() {
    return Initialized() && _platform->PermissionStatus() == NotificationPermission::Allowed;
}

void GameNotificationsManager::OpenNotificationSettings() {
    if (Initialized())
        _platform->OpenNotificationSettings();
}
