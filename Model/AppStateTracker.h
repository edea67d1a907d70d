#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// The app's comings and goings, in the order in which the player's state must hear of them.
class AppStateTracker : public ActorSingletonPersistent<AppStateTracker> {
public:
    Event<> OnApplicationQuitHandler{"quit"}, OnGoToForeground{"to the foreground"}, OnGoToBackground{"to the background"};

    // What the models have to do with it: UserStateModel fills these.
    static inline void (*ScheduleNotificationsOfModels)() = [] {};
    static inline void (*TellModelsOfReturn)() = [] {};

    void ScheduleNotifications();  // once for each stay in the background

private:
    void OnCreated() override;
    void OnPause();
    void OnResume();
    void OnQuit();

    bool _scheduledNotifications = false;
};
