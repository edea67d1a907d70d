#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"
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

ENUM(NotificationPermission, int32_t, NotRequested, Allowed, Denied, DeniedDontAskAgain, RequestPending, NotificationsBlockedForApp)

enum class NotificationStyle : int32_t { None = 0, NoSound = 2, Default = 3, Popup = 4 };
enum class PrivacyMode : int32_t { Secret = -1, Private = 0, Public = 1 };  // on a locked screen

// What the device's settings list as one kind of notification, for the player to change or to silence.
struct GameNotificationChannel {
    std::string Id, Name, Description;
    bool ShowsBadge = true, ShowLights = false, Vibrates = true, HighPriority = false;
    NotificationStyle Style = NotificationStyle::Popup;
    PrivacyMode Privacy = PrivacyMode::Public;
    std::vector<int32_t> VibrationPattern;  // milliseconds; empty: the device's own
};

// The device's own reminders.
class INotificationsPlatform {
public:
    Event<const GameNotification&> NotificationReceived{"reminder received"};

    virtual ~INotificationsPlatform() = default;
    virtual void RegisterChannel(const GameNotificationChannel& channel) = 0;  // the first one is for all that follows
    virtual void ScheduleNotification(const GameNotification& notification) = 0;
    virtual void CancelNotification(int32_t id) = 0;
    virtual void CancelAllScheduledNotifications() = 0;
    virtual void DismissNotification(int32_t id) = 0;
    virtual void DismissAllDisplayedNotifications() = 0;
    virtual std::optional<GameNotification> GetLastNotification() = 0;  // the one that opened the game
    virtual void RequestPermission() = 0;
    virtual NotificationPermission PermissionStatus() = 0;
    virtual void OpenNotificationSettings() = 0;
    virtual bool HasSettings() const { return true; }
};

// A desktop shows none: it keeps them in a list, and asks nobody.
std::unique_ptr<INotificationsPlatform> CreateNotificationsPlatform();

// Collects what the models want to remind of, and hands it to the device only when the player leaves. Whoever comes back
// finds a clean slate.
class GameNotificationsManager : public ActorSingletonPersistent<GameNotificationsManager> {
public:
    static constexpr std::string_view AndroidDefaultChannel = "LodestonerChannel";
    static constexpr TimeSpan MinimumNotificationTime = TimeSpan::FromSeconds(2);

    Event<const GameNotification&> LocalNotificationDelivered{"reminder delivered"};  // while the player is here

    // Once, at the start; with another device's reminders for tests.
    void StartInitialization(std::unique_ptr<INotificationsPlatform> platform = CreateNotificationsPlatform());
    bool Initialized() const { return _platform != nullptr; }

    static void ScheduleNotification(std::string_view title, std::string_view body, DateTime deliveryTime);
    // Terms of the words; the title may be empty. The time is the game's.
    static void RemindAt(int64_t timestamp, std::string_view title, std::string_view body, const std::vector<std::string>& values = {});
    void ScheduleNotification(GameNotification notification);
    void CancelNotification(int32_t id);
    void CancelAllNotifications();
    void DismissNotification(int32_t id) { Platform().DismissNotification(id); }
    void DismissAllNotifications() { Platform().DismissAllDisplayedNotifications(); }
    std::optional<GameNotification> GetLastNotification() { return Platform().GetLastNotification(); }
    void OnApplicationPauseImplementation(bool paused);
    const std::vector<GameNotification>& PendingNotifications() const { return _pending; }

    void TrackNotificationPermission();
    bool AreNotificationsEnabled();
    void OpenNotificationSettings();
    bool HasNotificationSettings() const { return _platform && _platform->HasSettings(); }

private:
    Routine AskForPermission();
    void OnNotificationReceived(const GameNotification& deliveredNotification);
    INotificationsPlatform& Platform();

    std::unique_ptr<INotificationsPlatform> _platform;
    std::vector<GameNotification> _pending;
    int32_t _lastId = 0;
    bool _inForeground = true;
};
