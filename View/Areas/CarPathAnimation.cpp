#include "View/Areas/CarPathAnimation.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(CarPathAnimation, Component, path, rotationSpeed)

void CarPathAnimation::OnCreated() {
    _startPosition = Object().LocalPosition();
    auto ahead = Object().LocalRotation() * Vector3{1, 0, 0};
    _angle = _startAngle = std::atan2(ahead.y, ahead.x) * 180 / std::numbers::pi_v<float>;
}

void CarPathAnimation::OnUpdate() {
    if (path.empty())
        return;
    auto& next = path[_index];
    Vector2 place = Object().LocalPosition().Flat();
    Vector2 target = _startPosition.Flat() + next.target;
    Vector2 way = target - place;
    float left = way.Length(), step = next.speed * Time::Delta();
    if (left > 0.05f) {
        float turn = std::remainder(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> - _angle, 360.0f);
        _angle += turn * std::min(1.0f, rotationSpeed * Time::Delta());
    }
    place = step < left ? place + way * (step / left) : target;
    if (step >= left && ++_index == path.size()) {
        _index = 0;
        place = _startPosition.Flat();
        _angle = _startAngle;
    }
    Object().SetLocalPosition({place.x, place.y, _startPosition.z});
    Object().SetLocalDegrees({0, 0, _angle});
}
