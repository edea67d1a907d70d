#include "Engine/Tweens/AnimationExtensions.h"

#include "Engine/Scene/SceneObject.h"
#include "Utility/VectorExtensions.h"

#include <algorithm>

void AnimationExtensions::LerpRotation(Ref<SceneObject> object, Vector3 target, float currentTime, float totalTime) {
    auto targetRotation = Quaternion::About({0, 0, 1}, Vector3Extensions::AngleBetweenVector2(object->Position(), target));
    float progress = totalTime > 0 ? std::clamp(currentTime / totalTime, 0.0f, 1.0f) : 1;
    object->SetRotation(Quaternion::Interpolate(object->Rotation(), targetRotation, progress));
}
