#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"

// Swings its object to one side, to the other side and back to the middle, again and again, to attract attention.
class SwayAnimation : public Component {
public:
    float pause = 0;     // seconds before each round
    float angle = 5;     // degrees to each side
    float turnTime = 1;  // seconds from the middle to one side
    float rest = 0;      // seconds on each side

private:
    void OnEnabled() override;
    void OnDisabled() override;

    Tween _sway;
    Quaternion _originalRotation;
};
