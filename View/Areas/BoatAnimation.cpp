#include "View/Areas/BoatAnimation.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

#include <cmath>
#include <numbers>

COMPONENT(BoatAnimation, Component, start, end, duration)

void BoatAnimation::OnUpdate() {
    _time = std::fmod(_time + Time::Delta(), 2 * duration);
    float swing = std::sin(_time / duration * std::numbers::pi_v<float>);  // from -1 to 1
    float middle = (start + end) / 2;
    float largestSwing = (end - start) / 2;
    Object().SetLocalDegrees({0, 0, middle + largestSwing * swing});
}
