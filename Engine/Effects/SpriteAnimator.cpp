#include "Engine/Effects/SpriteAnimator.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Log.h"

COMPONENT(SpriteAnimator, Component, atlasImage, spritePrefix, numFrames, frameDelay)

void SpriteAnimator::OnUpdate() {
    _currentTime += Time::Delta();
    if (_currentTime < frameDelay)
        return;
    _currentTime -= frameDelay;
    _currentFrameId = _currentFrameId >= numFrames ? 0 : _currentFrameId + 1;
    ShowFrame();
}

void SpriteAnimator::ShowFrame() {
    if (atlasImage)
        atlasImage->SetSprite(Compose(spritePrefix, _currentFrameId));
}
