#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// Reports when the app goes to the background, returns or quits. Each time, the models are called first, then the
// listeners of the events below.
class AppStateTracker : public ActorSingletonPersistent<AppStateTracker> {
public:
    Event<> OnApplicationQuitHandler{"quit"}, OnGoToForeground{"to the foreground"}, OnGoToBackground{"to the background"};

    // Call all models. Set by UserStateModel.
    static inline void (*ScheduleNotificationsOfModels)() = [] {};
    static inline void (*TellModelsOfReturn)() = [] {};

    void ScheduleNotifications();  // asks the models for their notifications, once for each stay in the background

private:
    void OnCreated() override;
    void OnPause();
    void OnResume();
    void OnQuit();

    bool _scheduledNotifications = false;
};
