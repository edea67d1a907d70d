#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// Reports when the app goes to the background, returns or quits. Each time, calls the models first, and then raises one of the events
// below.
class AppStateTracker : public ActorSingletonPersistent<AppStateTracker> {
public:
    Event<> OnApplicationQuitHandler{"quit"}, OnGoToForeground{"to the foreground"}, OnGoToBackground{"to the background"};

    // Functions that call all models. UserStateModel sets them.
    static inline void (*ScheduleNotificationsOfModels)() = [] {};
    static inline void (*NotifyModelsOfReturn)() = [] {};

    void ScheduleNotifications();  // asks the models for their notifications, once for each stay in the background

private:
    void OnCreated() override;
    void OnPause();
    void OnResume();
    void OnQuit();

    bool _scheduledNotifications = false;
};
