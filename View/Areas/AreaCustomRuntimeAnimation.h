#pragma once

#include "View/Areas/AreaPropAnimationBase.h"

ENUM(AreaAnimationType, int8_t, NoAnimation = -1, Fill = 1, Anchor = 2, Fade = 3)

// A picture that comes in another way: a garland is hung from end to end, a kite flies in, a stain fades.
class AreaCustomRuntimeAnimation : public AreaPropAnimationBase {
public:
    AreaAnimationType animationType = AreaAnimationType::Fill;
    float animationDuration = 0.5f, animationDelay = 0;
    Ease easing = Ease::Linear;
    Vector3 offset;  // from where it comes

private:
    void OnCreated() override;
    Tween Animate(float speed) override;
    void ShowStart() override;
    void ShowEnd() override;

    Vector3 _place;
};
