#include "Engine/Effects/CameraShake.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <cmath>
#include <random>

COMPONENT(CameraShake, Component, axisShakeMin, axisShakeMax, timeOfShake)

// Shakes the object, usually the whole screen. Enlarges it meanwhile, so that no gaps appear at the edges of the screen.
void CameraShake::ShakeCamera(float shakeTime) {
    if (!_shake) {
        startPos = Object().AnchoredPosition();
        _startScale = Object().LocalScale();
        Object().SetLocalScale(_startScale * ScaleThatHidesItsEdges());
    }
    _timeLeft = shakeTime > 0 ? shakeTime : timeOfShake;
    _shake = true;
}

float CameraShake::ScaleThatHidesItsEdges() const {
    auto size = Object().Size();
    if (size.x <= 0 || size.y <= 0)
        return 1;

    float largestOffset = std::max({-axisShakeMin.x / size.x, axisShakeMax.x / size.x, -axisShakeMin.y / size.y, axisShakeMax.y / size.y});
    return 1 + 2 * largestOffset;
}

// Moves the object to a random place near its own in every step. At the end, puts it back and undoes the enlargement of ShakeCamera().
void CameraShake::OnFixedUpdate() {
    if (!_shake)
        return;

    static std::minstd_rand random;
    auto drawBetween = [](float from, float to) { return std::lerp(from, to, std::uniform_real_distribution<float>()(random)); };
    Vector2 offset{drawBetween(axisShakeMin.x, axisShakeMax.x), drawBetween(axisShakeMin.y, axisShakeMax.y)};
    _timeLeft -= Time::Delta();
    _shake = _timeLeft > 0;
    if (_shake) {
        Object().SetAnchoredPosition(startPos + offset);
    } else {
        Object().SetAnchoredPosition(startPos);
        Object().SetLocalScale(_startScale);
    }
}
