#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Tweens/Tween.h"

// A flash of light over a card that was just created.
class SplitFlashEffectView final : public Component {
public:
    Ref<AtlasImage> yellowImage, whiteImage;

    Tween StartFlashAnimation(float flashDuration);
    Tween EndFlashAnimation(float duration);  // destroys the flash at the end
};
