#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"

// A toy car, with the points of whoever drives it.
class UserCarViewRenderer : public Component {
public:
    Ref<SceneObject> positionHolder;  // around the points
    Ref<Label> pointsLabel;
    std::vector<Ref<SceneObject>> rims;
    float moveDuration = 1;

    // Ends where the car stands. A new drive takes over from the one before.
    Routine DriveTo(Vector3 place, int32_t points);
    void UpdatePoints(int32_t points);  // 0: none are shown

private:
    Tween _drive;
};
