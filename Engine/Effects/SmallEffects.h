#pragma once

#include "Engine/Images/AtlasImage.h"

// Shakes its object; at the end it lies where it was, also when the screen has changed its size meanwhile.
class CameraShake : public Component {
public:
    Vector2 axisShakeMin{-10, -10}, axisShakeMax{10, 10};
    float timeOfShake = 0.3f;  // seconds, unless a call names others

    void ShakeCamera(float shakeTime = 0);

private:
    void OnFixedUpdate() override;

    Vector2 startPos;  // from its anchors
    float _timeLeft = 0;
    bool _shake = false;
};

// Shows the sprites named prefix + 0 to prefix + numFrames, one after another.
class SpriteAnimator : public Component {
public:
    Ref<AtlasImage> atlasImage;
    std::string spritePrefix;
    int numFrames = 0;  // the last one's number: there is one more than that
    float frameDelay = 0.1f;

private:
    void OnStarted() override { ShowFrame(); }
    void OnUpdate() override;
    void ShowFrame();

    int _currentFrameId = 0;
    float _currentTime = 0;
};

// Turns while something is being waited for.
class LoadingCircle : public Component {
public:
    float rotateSpeed = 200;  // degrees a second, clockwise

private:
    void OnUpdate() override;
};

// Lies wherever its target lies.
class FollowMe : public Component {
public:
    Ref<SceneObject> target;

private:
    void OnLateUpdate() override;
};

// Turns the hand of a small clock, step by step, for ever.
class ClockHandAnimation : public Component {
public:
    Ref<AtlasImage> handImage;
    float angleRotation = -90, animationDuration = 0.4f, animationLoopDelay = 1;

    void AnimateClock();

private:
    void OnStarted() override { AnimateClock(); }
    void OnDestroyed() override;
};
