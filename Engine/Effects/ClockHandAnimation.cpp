#include "Engine/Effects/ClockHandAnimation.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"

COMPONENT(ClockHandAnimation, Component, handImage, angleRotation, animationDuration, animationLoopDelay)

void ClockHandAnimation::AnimateClock() {
    if (!handImage)
        return;

    Tween::LocalRotate(handImage->Object(), {0, 0, angleRotation}, animationDuration, RotateMode::AddLocal)
        .Ease(Ease::OutQuart)
        .Delay(animationLoopDelay)
        .OnComplete({*this, &ClockHandAnimation::AnimateClock});
}

void ClockHandAnimation::OnDestroyed() {
    if (handImage)
        Tween::KillAll(handImage->Object());
}
