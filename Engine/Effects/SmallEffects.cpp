#include "Engine/Effects/SmallEffects.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Log.h"

#include <cmath>
#include <random>

COMPONENT(CameraShake, Component, axisShakeMin, axisShakeMax, timeOfShake)
COMPONENT(SpriteAnimator, Component, atlasImage, spritePrefix, numFrames, frameDelay)
COMPONENT(LoadingCircle, Component, rotateSpeed)
COMPONENT(FollowMe, Component, target)
COMPONENT(ClockHandAnimation, Component, handImage, angleRotation, animationDuration, animationLoopDelay)

void CameraShake::ShakeCamera(float shakeTime) {
    if (!_shake)
        startPos = Object().AnchoredPosition();
    _timeLeft = shakeTime > 0 ? shakeTime : timeOfShake;
    _shake = true;
}

void CameraShake::OnFixedUpdate() {
    if (!_shake)
        return;
    static std::minstd_rand random;
    auto between = [](float from, float to) { return std::lerp(from, to, std::uniform_real_distribution<float>()(random)); };
    _timeLeft -= Time::Delta();
    _shake = _timeLeft > 0;
    Vector2 offset{between(axisShakeMin.x, axisShakeMax.x), between(axisShakeMin.y, axisShakeMax.y)};
    Object().SetAnchoredPosition(_shake ? startPos + offset : startPos);
}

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

void LoadingCircle::OnUpdate() {
    auto turn = Quaternion::Of({0, 0, -rotateSpeed * Time::Delta()});
    Object().SetLocalRotation(Object().LocalRotation() * turn);
}

void FollowMe::OnLateUpdate() {
    if (target)
        Object().SetPosition(target->Position());
}

void ClockHandAnimation::AnimateClock() {
    if (handImage)
        Tween::LocalRotate(handImage->Object(), {0, 0, angleRotation}, animationDuration, RotateMode::AddLocal)
            .Ease(Ease::OutQuart)
            .Delay(animationLoopDelay)
            .OnComplete({*this, &ClockHandAnimation::AnimateClock});
}

void ClockHandAnimation::OnDestroyed() {
    if (handImage)
        Tween::KillAll(handImage->Object());
}
