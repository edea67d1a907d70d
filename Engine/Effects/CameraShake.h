#pragma once

#include "Utility/Vector.h"
#include "Engine/Scene/Component.h"

// Shakes its object. The object is slightly enlarged while it shakes, so that a full-screen object leaves no gaps at the edges of the
// screen. At the end the object returns to its place, even if the screen size has changed.
class CameraShake : public Component {
public:
    Vector2 axisShakeMin{-10, -10}, axisShakeMax{10, 10};
    float timeOfShake = 0.3f;  // seconds, if ShakeCamera() isn't given another time

    void ShakeCamera(float shakeTime = 0);

private:
    void OnFixedUpdate() override;

    float ScaleThatHidesItsEdges() const;

    Vector2 startPos;  // the object's anchored position before the shake
    Vector3 _startScale;
    float _timeLeft = 0;
    bool _shake = false;
};
