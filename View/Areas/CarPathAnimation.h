#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Record.h"
#include "Utility/Vector.h"

struct PathInfo {
    Vector2 target;   // from where the template put the car
    float speed = 0;  // units a second, until there
    RECORD(PathInfo, target, speed)
};

// Drives from point to point and turns towards the next one, then begins again where the template put it.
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
