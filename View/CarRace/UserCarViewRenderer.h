#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"

// A toy car with the points of its player.
class UserCarViewRenderer : public Component {
public:
    Ref<SceneObject> positionHolder;  // contains the label with the points
    Ref<Label> pointsLabel;
    std::vector<Ref<SceneObject>> rims;
    float moveDuration = 1;

    // Returns when the car has arrived. A new drive replaces the running one.
    Routine DriveTo(Vector3 place, int32_t points);
    void UpdatePoints(int32_t points);  // hides the points if they are 0

private:
    Tween _drive;
};
