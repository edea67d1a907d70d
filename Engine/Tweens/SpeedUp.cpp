#include "Engine/Tweens/SpeedUp.h"

#include "Engine/Frame/Time.h"
#include "Engine/Input/Input.h"

// Ignores the tap that started the current animation.
void AnimationSpeedUpObserver::OnCreated() { _lastPress = Input::LastPressFrame(); }

void AnimationSpeedUpObserver::OnUpdate() {
    bool hasNewPress = Input::LastPressFrame() != _lastPress;
    if (!hasNewPress)
        return;
    _lastPress = Input::LastPressFrame();
    ++_tapCount;
    SpeedUpAll();
}

void AnimationSpeedUpObserver::SpeedUpAll() {
    std::erase_if(_tweens, [](Tween& tween) { return !tween.IsActive(); });
    for (auto& tween : _tweens)
        tween.TimeScale(10);
}

WaitForSecondsWithSpeed::WaitForSecondsWithSpeed(double seconds)
    : _endTime(Time::Now() + seconds),
      _tapCountOnStart(AnimationSpeedUpObserver::Instance().TapCount()) {}

// A tap of the player makes the rest of the wait ten times as fast.
bool WaitForSecondsWithSpeed::IsOver() {
    if (!_speededUp && AnimationSpeedUpObserver::Instance().TapCount() != _tapCountOnStart) {
        _speededUp = true;
        _endTime = Time::Now() + (_endTime - Time::Now()) / 10;
    }
    return Time::Now() >= _endTime;
}
