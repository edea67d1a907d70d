#include "Engine/Singletons/KilnTimerSingleton.h"

#include "Engine/Frame/Time.h"

// Raises the events when another second of game time has passed, but only once if a frame has lasted several seconds.
void KilnTimerSingleton::OnUpdate() {
    _currentTimePassed += Time::Delta();
    auto second = static_cast<int64_t>(_currentTimePassed);
    if (second <= _currentSecondsPast)
        return;

    _currentSecondsPast = second;
    BeforeTick.Raise();
    SecondsTick.Raise();
}
