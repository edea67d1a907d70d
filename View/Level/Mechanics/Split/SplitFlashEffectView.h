#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Tweens/Tween.h"

// A light over a card that has just come into being.
class SplitFlashEffectView final : public Component {
public:
    Ref<AtlasImage> yellowImage, whiteImage;

    Tween StartFlashAnimation(float flashDuration);
    Tween EndFlashAnimation(float duration);  // and it is gone
};
