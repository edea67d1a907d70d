#include "Engine/Effects/FollowMe.h"

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(FollowMe, Component, target)

void FollowMe::OnLateUpdate() {
    if (target)
        Object().SetPosition(target->Position());
}
