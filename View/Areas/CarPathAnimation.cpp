#include "View/Areas/CarPathAnimation.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(CarPathAnimation, Component, path, rotationSpeed)

// Returns the angle in degrees; 0 is to the right.
static float AngleOf(Vector2 direction) { return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>; }

void CarPathAnimation::OnCreated() {
    _startPosition = Object().LocalPosition();
    _startAngle = AngleOf((Object().LocalRotation() * Vector3{1, 0, 0}).Flat());
    _angle = _startAngle;
}

// Drives a car through the picture of a room: moves it towards the next point of its path, and turns it there little by little. After the
// last point, the car begins again.
void CarPathAnimation::OnUpdate() {
    if (path.empty())
        return;

    auto& nextPoint = path[_index];
    Vector2 position = Object().LocalPosition().Flat();
    Vector2 target = _startPosition.Flat() + nextPoint.target;
    Vector2 toTarget = target - position;
    float distance = toTarget.Length();

    if (distance > 0.05f) {
        float turn = std::remainder(AngleOf(toTarget) - _angle, 360.0f);
        _angle += turn * std::min(1.0f, rotationSpeed * Time::Delta());
    }

    float step = nextPoint.speed * Time::Delta();
    if (step < distance) {
        position += toTarget * (step / distance);
    } else {
        position = target;
        ++_index;
    }

    bool isAtEnd = _index == path.size();
    if (isAtEnd) {
        _index = 0;
        position = _startPosition.Flat();
        _angle = _startAngle;
    }

    Object().SetLocalPosition({position.x, position.y, _startPosition.z});
    Object().SetLocalDegrees({0, 0, _angle});
}
