#pragma once

#include "Utility/Trackable.h"
#include "Utility/Vector.h"

class SceneObject;

class AnimationExtensions {
public:
    // Rotates an object towards a point. The rotation is complete when currentTime reaches totalTime.
    static void LerpRotation(Ref<SceneObject> object, Vector3 target, float currentTime, float totalTime);
};
