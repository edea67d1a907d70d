#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Record.h"
#include "Utility/Vector.h"

struct PathInfo {
    Vector2 target;   // relative to the car's place in the template
    float speed = 0;  // units per second on the way to the target
    RECORD(PathInfo, target, speed)
};

// Drives a car along a path and turns it towards the next point. After the last point the car begins again at its place in the template.
class CarPathAnimation : public Component {
public:
    std::vector<PathInfo> path;
    float rotationSpeed = 5;

private:
    void OnCreated() override;
    void OnUpdate() override;

    size_t _index = 0;
    Vector3 _startPosition;
    float _startAngle = 0, _angle = 0;  // degrees; 0 looks to the right
};
