#pragma once

#include "View/Areas/AreaPropAnimationBase.h"

ENUM(AreaAnimationType, int8_t, NoAnimation = -1, Fill = 1, Anchor = 2, Fade = 3)

// A piece of a room whose picture appears in one of three ways: it is filled from end to end (a garland), moves in (a kite) or fades in
// (smoke).
class AreaCustomRuntimeAnimation : public AreaPropAnimationBase {
public:
    AreaAnimationType animationType = AreaAnimationType::Fill;
    float animationDuration = 0.5f, animationDelay = 0;
    Ease easing = Ease::Linear;
    Vector3 offset;  // for Anchor: where the piece starts, relative to its final place

private:
    void OnCreated() override;
    Tween Animate(float speed) override;
    void ShowStart() override;
    void ShowEnd() override;

    Vector3 _finalPosition;
};
