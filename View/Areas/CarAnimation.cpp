#include "View/Areas/CarAnimation.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <cmath>

COMPONENT(CarAnimation, Component, startAnimation, endAnimation, duration)

Vector2 CarAnimation::Middle() const { return Object().Parent()->Rect().Centre(); }

// A ship or a cloud moves along a line again and again. It begins where the template shows it, which may be in the middle of the line.
void CarAnimation::OnCreated() {
    float distance = endAnimation.x - startAnimation.x;
    bool isMovingSideways = std::abs(distance) > 0.5f;
    if (!isMovingSideways)
        return;

    float distanceFromStart = Object().LocalPosition().x - Middle().x - startAnimation.x;
    _progress = std::clamp(distanceFromStart / distance, 0.0f, 1.0f);
}

void CarAnimation::OnUpdate() {
    _progress = std::fmod(_progress + Time::Delta() / duration, 1.0f);
    Vector2 position = Middle() + startAnimation + (endAnimation - startAnimation) * _progress;
    Object().SetLocalPosition({position.x, position.y, 0});
}
