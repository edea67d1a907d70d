#pragma once

#include "Utility/Vector.h"
#include "Engine/Scene/Component.h"

// Shakes its object, a little enlarged, so that a whole screen shows nothing beside it. At the end it lies where it was, also
// when the screen has changed its size meanwhile.
class CameraShake : public Component {
public:
    Vector2 axisShakeMin{-10, -10}, axisShakeMax{10, 10};
    float timeOfShake = 0.3f;  // seconds, unless a call names others

    void ShakeCamera(float shakeTime = 0);

private:
    void OnFixedUpdate() override;

    float ScaleThatHidesItsEdges() const;

    Vector2 startPos;  // from its anchors
    Vector3 _startScale;
    float _timeLeft = 0;
    bool _shake = false;
};
