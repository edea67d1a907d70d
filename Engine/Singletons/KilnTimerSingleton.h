#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"

// The heartbeat of the screens: one tick for each second of the game's time. Whoever shows a countdown listens and reads
// the clock again; ticks are never counted, since a long frame raises only one.
class KilnTimerSingleton : public ActorSingletonPersistent<KilnTimerSingleton> {
public:
    Event<> SecondsTick{"second"};
    Event<> BeforeTick{"before a second"};  // what the tick's listeners shall find done: lives refilled

private:
    void OnUpdate() override;

    double _currentTimePassed = 0;
    int64_t _currentSecondsPast = 0;
};
