#pragma once

#include "Engine/Singletons/Singletons.h"
#include "Utility/Record.h"
#include "Utility/Time/DateTime.h"

#include <memory>
#include <optional>

// A reminder that the device shows while the game is away.
struct GameNotification {
    std::optional<int32_t> Id;
    std::string Title, Body;
    std::optional<DateTime> DeliveryTime;  // on the device's clock
    std::optional<int32_t> BadgeNumber;
    bool Scheduled = false;  // the device has it
};

enum class NotificationPermission : int32_t { NotRequested, Allowed, Denied, DeniedDontAskAgain, RequestPending, NotificationsBlockedForApp };
ENUM_NAMES(NotificationPermission, NotRequested, Allowed, Denied, DeniedDontAskAgain, RequestPending, NotificationsBlockedForApp)

// The device's own reminders.
class INotificationsPlatform {
public:
    virtual ~INotificationsPlatform() = default;
    virtual void ScheduleNotification(const GameNotification& notification) = 0;
    virtual void CancelNotification(int32_t id) = 0;
    virtual void CancelAllScheduledNotifications() = 0;
    virtual void DismissAllDisplayedNotifications() = 0;
    virtual void RequestPermission() = 0;
    virtual NotificationPermission PermissionStatus() = 0;
    virtual void OpenNotificationSettings() = 0;
};

// A desktop shows none: it keeps them in a list, and asks nobody.
std::unique_ptr<INotificationsPlatform> CreateNotificationsPlatform();

// Collects what the models want to remind of, and hands it to the device only when the player leaves. Whoever comes back
// finds a clean slate.
class GameNotificationsManager : public ActorSingletonPersistent<GameNotificationsManager> {
public:
    static constexpr TimeSpan MinimumNotificationTime = TimeSpan::FromSeconds(2);

    // Once, at the start; with another device's reminders for tests.
    void StartInitialization(std::unique_ptr<INotificationsPlatform> platform = CreateNotificationsPlatform());
    bool Initialized() const { return _platform != nullptr; }

    static void ScheduleNotification(std::string_view title, std::string_view body, DateTime deliveryTime);
    void ScheduleNotification(GameNotification notification);
    void CancelNotification(int32_t id);
    void CancelAllNotifications();
    void OnApplicationPauseImplementation(bool paused);
    const std::vector<GameNotification>& PendingNotifications() const { return _pending; }

    void TrackNotificationPermission();
    bool AreNotificationsEnabled();
    void OpenNotificationSettings();

private:
    Routine AskForPermission();
    INotificationsPlatform& Platform();

    std::unique_ptr<INotificationsPlatform> _platform;
    std::vector<GameNotification> _pending;
    int32_t _lastId = 0;
};
