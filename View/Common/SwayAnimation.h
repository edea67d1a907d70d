#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"

// Turns there, over the middle to the other side and back, again and again: a sign that catches the eye.
class SwayAnimation : public Component {
public:
    float pause = 0;     // seconds before each round
    float angle = 5;     // degrees to each side
    float turnTime = 1;  // seconds to there
    float rest = 0;      // seconds on each side

private:
    void OnEnabled() override;
    void OnDisabled() override;

    Tween _sway;
    Quaternion _atRest;
};
