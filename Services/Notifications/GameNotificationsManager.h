#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"
#include "Utility/Record.h"
#include "Utility/Time/DateTime.h"

#include <memory>
#include <optional>

// A notification that the device shows while the game is closed or in the background.
struct GameNotification {
    std::optional<int32_t> Id;
    std::string Title, Body;
    std::optional<DateTime> DeliveryTime;  // in the device's time
    std::optional<int32_t> BadgeNumber;
    bool Scheduled = false;  // passed on to the device
};

ENUM(NotificationPermission, int32_t, NotRequested, Allowed, Denied, DeniedDontAskAgain, RequestPending, NotificationsBlockedForApp)

enum class NotificationStyle : int32_t { None = 0, NoSound = 2, Default = 3, Popup = 4 };
enum class PrivacyMode : int32_t { Secret = -1, Private = 0, Public = 1 };  // what a locked screen shows

// A category of notifications in the settings of an Android device. The player can change or mute it there.
struct GameNotificationChannel {
    std::string Id, Name, Description;
    bool ShowsBadge = true, ShowLights = false, Vibrates = true, HighPriority = false;
    NotificationStyle Style = NotificationStyle::Popup;
    PrivacyMode Privacy = PrivacyMode::Public;
    std::vector<int32_t> VibrationPattern;  // in milliseconds; empty for the default of the device
};

// The notifications of the operating system.
class INotificationsPlatform {
public:
    Event<const GameNotification&> NotificationReceived{"reminder received"};

    virtual ~INotificationsPlatform() = default;
    virtual void RegisterChannel(const GameNotificationChannel& channel) = 0;  // the first channel is used for all notifications
    virtual void ScheduleNotification(const GameNotification& notification) = 0;
    virtual void CancelNotification(int32_t id) = 0;
    virtual void CancelAllScheduledNotifications() = 0;
    virtual void DismissNotification(int32_t id) = 0;
    virtual void DismissAllDisplayedNotifications() = 0;
    virtual std::optional<GameNotification> GetLastNotification() = 0;  // the notification that the player has tapped to open the game
    virtual void RequestPermission() = 0;
    virtual NotificationPermission PermissionStatus() = 0;
    virtual void OpenNotificationSettings() = 0;
    virtual bool HasSettings() const { return true; }
};

// Returns the notifications of this device. On a desktop, they are only kept in a list: none is shown, and no permission is needed.
std::unique_ptr<INotificationsPlatform> CreateNotificationsPlatform();

// Collects the notifications of the models. Passes them on to the device when the player leaves the game, and cancels
// them all when the player returns.
class GameNotificationsManager : public ActorSingletonPersistent<GameNotificationsManager> {
public:
    static constexpr std::string_view AndroidDefaultChannel = "LodestonerChannel";
    static constexpr TimeSpan MinimumNotificationTime = TimeSpan::FromSeconds(2);

    Event<const GameNotification&> LocalNotificationDelivered{"reminder delivered"};  // only raised while the game is open

    // Call this once at the start. Tests pass a platform of their own.
    void StartInitialization(std::unique_ptr<INotificationsPlatform> platform = CreateNotificationsPlatform());
    bool Initialized() const { return _platform != nullptr; }

    static void ScheduleNotification(std::string_view title, std::string_view body, DateTime deliveryTime);
    // Schedules a notification. `timestamp` is a time of the game's clock. Title and body are keys of texts in assets/Words; the title may
    // be empty.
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
    void PassPendingToDevice();
    void OnNotificationReceived(const GameNotification& deliveredNotification);
    INotificationsPlatform& Platform();

    std::unique_ptr<INotificationsPlatform> _platform;
    std::vector<GameNotification> _pending;
    int32_t _lastId = 0;
    bool _inForeground = true;
};
