#pragma once

#include "Utility/Living.h"
#include "Utility/Vector.h"

class SceneObject;

class AnimationExtensions {
public:
    // Turns an object towards the point that it flies to, the more the later it is.
    static void LerpRotation(Ref<SceneObject> object, Vector3 target, float currentTime, float totalTime);
};
