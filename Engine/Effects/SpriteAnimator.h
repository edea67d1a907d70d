#pragma once

#include "Engine/Images/AtlasImage.h"

// Shows the sprites named prefix + 0 to prefix + numFrames, one after another.
class SpriteAnimator : public Component {
public:
    Ref<AtlasImage> atlasImage;
    std::string spritePrefix;
    int numFrames = 0;  // the number of the last sprite; the first one has the number 0
    float frameDelay = 0.1f;

private:
    void OnStarted() override { ShowFrame(); }
    void OnUpdate() override;
    void ShowFrame();

    int _currentFrameId = 0;
    float _currentTime = 0;
};
