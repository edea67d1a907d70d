#pragma once

#include "View/Areas/AreaPropAnimationBase.h"

// The ordinary piece, which appears by growing to its full size.
class AreaPropScaleAnimation : public AreaPropAnimationBase {
public:
    float animationDuration = 0.15f;
    Vector3 startValue;
    Ease easing = Ease::Linear;

private:
    Tween Animate(float speed) override { return Tween::Scale(Object(), _scale, animationDuration / speed).Ease(easing); }
    void ShowStart() override { Object().SetLocalScale(startValue); }
};
