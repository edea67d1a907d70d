#include "Engine/Singletons/KilnTimerSingleton.h"

#include "Engine/Frame/Time.h"

void KilnTimerSingleton::OnUpdate() {
    _currentTimePassed += Time::Delta();
    auto second = static_cast<int64_t>(_currentTimePassed);
    if (second <= _currentSecondsPast)
        return;

    _currentSecondsPast = second;
    BeforeTick.Raise();
    SecondsTick.Raise();
}
