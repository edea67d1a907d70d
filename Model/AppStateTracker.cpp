#include "Model/AppStateTracker.h"

#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Analytics/PerformanceTracker.h"
#include "Services/Notifications/GameNotificationsManager.h"

void AppStateTracker::OnCreated() {
    ActorSingletonPersistent::OnCreated();
    auto& world = World::Get();
    world.onToBackground.Subscribe(*this, &AppStateTracker::OnPause);
    world.onFromBackground.Subscribe(*this, &AppStateTracker::OnResume);
    world.onQuit.Subscribe(*this, &AppStateTracker::OnQuit);
}

// Passes the reminders of all models to the device, which shows them while the app is closed.
void AppStateTracker::ScheduleNotifications() {
    if (_scheduledNotifications)  // already done when the app went to the background, before it quits
        return;

    _scheduledNotifications = true;
    auto& notifications = GameNotificationsManager::Instance();
    notifications.CancelAllNotifications();
    ScheduleNotificationsOfModels();
    notifications.OnApplicationPauseImplementation(/*paused=*/true);  // passes them on to the device
}

void AppStateTracker::OnPause() {
    ScheduleNotifications();
    OnGoToBackground.Raise();
    PerformanceTracker::OnGoToBackground();
    AnalyticsTracker::LogEvent("OnPause");
}

void AppStateTracker::OnResume() {
    _scheduledNotifications = false;
    NotifyModelsOfReturn();
    GameNotificationsManager::Instance().OnApplicationPauseImplementation(/*paused=*/false);
    OnGoToForeground.Raise();
    PerformanceTracker::OnGoToForeground();
    AnalyticsTracker::LogEvent("OnResume");
}

void AppStateTracker::OnQuit() {
    ScheduleNotifications();
    OnApplicationQuitHandler.Raise();
    AnalyticsTracker::LogEvent("ApplicationQuit");
}
