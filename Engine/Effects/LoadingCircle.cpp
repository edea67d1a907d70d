#include "Engine/Effects/LoadingCircle.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"

COMPONENT(LoadingCircle, Component, rotateSpeed)

void LoadingCircle::OnUpdate() {
    auto turn = Quaternion::Of({0, 0, -rotateSpeed * Time::Delta()});
    Object().SetLocalRotation(Object().LocalRotation() * turn);
}
