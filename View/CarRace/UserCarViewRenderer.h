#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"

// A toy car with the points of its player.
class UserCarViewRenderer : public Component {
public:
    Ref<SceneObject> positionHolder;  // around the points
    Ref<Label> pointsLabel;
    std::vector<Ref<SceneObject>> rims;
    float moveDuration = 1;

    // Returns when the car has arrived. A new drive replaces the running one.
    Routine DriveTo(Vector3 place, int32_t points);
    void UpdatePoints(int32_t points);  // hides them if 0

private:
    Tween _drive;
};
