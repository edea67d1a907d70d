#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// Raises an event every second of game time. A countdown subscribes to SecondsTick and reads GameTime again on each tick. Don't count the
// ticks: a frame that lasts several seconds raises only one tick.
class KilnTimerSingleton : public ActorSingletonPersistent<KilnTimerSingleton> {
public:
    Event<> SecondsTick{"second"};
    Event<> BeforeTick{"before a second"};  // for updates that the subscribers of SecondsTick rely on, such as refilled lives

private:
    void OnUpdate() override;

    double _currentTimePassed = 0;
    int64_t _currentSecondsPast = 0;
};
