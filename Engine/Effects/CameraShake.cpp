#include "Engine/Effects/CameraShake.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <cmath>
#include <random>

COMPONENT(CameraShake, Component, axisShakeMin, axisShakeMax, timeOfShake)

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
    return 1 + 2 * std::max({-axisShakeMin.x / size.x, axisShakeMax.x / size.x, -axisShakeMin.y / size.y, axisShakeMax.y / size.y});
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
    if (!_shake)
        Object().SetLocalScale(_startScale);
}
