#pragma once

#include "Engine/Images/AtlasImage.h"

// Turns the hand of a clock icon step by step, endlessly.
class ClockHandAnimation : public Component {
public:
    Ref<AtlasImage> handImage;
    float angleRotation = -90, animationDuration = 0.4f, animationLoopDelay = 1;

    void AnimateClock();

private:
    void OnStarted() override { AnimateClock(); }
    void OnDestroyed() override;
};
