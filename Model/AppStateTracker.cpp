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

void AppStateTracker::ScheduleNotifications() {
    if (_scheduledNotifications)
        return;
    _scheduledNotifications = true;
    auto& notifications = GameNotificationsManager::Instance();
    notifications.CancelAllNotifications();
    ScheduleNotificationsOfModels();
    notifications.OnApplicationPauseImplementation(true);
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
    GameNotificationsManager::Instance().OnApplicationPauseImplementation(false);
    OnGoToForeground.Raise();
    PerformanceTracker::OnGoToForeground();
    AnalyticsTracker::LogEvent("OnResume");
}

void AppStateTracker::OnQuit() {
    ScheduleNotifications();
    OnApplicationQuitHandler.Raise();
    AnalyticsTracker::LogEvent("ApplicationQuit");
}
