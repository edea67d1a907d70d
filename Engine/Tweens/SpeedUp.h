#pragma once

#include "Engine/Singletons/ActorSingleton.h"
#include "Engine/Tweens/Tween.h"

// Lets players speed up long animations. A tap anywhere makes all registered tweens run
// ten times as fast, and shortens each WaitForSecondsWithSpeed to a tenth.
class AnimationSpeedUpObserver : public ActorSingleton<AnimationSpeedUpObserver> {
public:
    int TapCount() const { return _tapCount; }
    void Register(Tween tween) { _tweens.push_back(tween); }
    void SpeedUpAll();

private:
    void OnCreated() override;
    void OnUpdate() override;

    int _tapCount = 0;
    uint64_t _lastPress = 0;
    std::vector<Tween> _tweens;
};

inline Tween WithSpeedUp(Tween tween) {
    AnimationSpeedUpObserver::Instance().Register(tween);
    return tween;
}

class WaitForSecondsWithSpeed final : public Wait {
public:
    explicit WaitForSecondsWithSpeed(double seconds);
    bool IsOver() override;
    const char* Name() const override { return "some seconds, or a tap"; }

private:
    double _endTime;
    int _tapCountOnStart;
    bool _speededUp = false;
};
