#include "View/Areas/CarAnimation.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <cmath>

COMPONENT(CarAnimation, Component, startAnimation, endAnimation, duration)

Vector2 CarAnimation::Middle() const { return Object().Parent()->Rect().Centre(); }

void CarAnimation::OnCreated() {
    float way = endAnimation.x - startAnimation.x;
    if (std::abs(way) > 0.5f)
        _driven = std::clamp((Object().LocalPosition().x - Middle().x - startAnimation.x) / way, 0.0f, 1.0f);
}

void CarAnimation::OnUpdate() {
    _driven = std::fmod(_driven + Time::Delta() / duration, 1.0f);
    Vector2 place = Middle() + startAnimation + (endAnimation - startAnimation) * _driven;
    Object().SetLocalPosition({place.x, place.y, 0});
}
