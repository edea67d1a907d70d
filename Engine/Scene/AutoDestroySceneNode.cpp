#include "Engine/Scene/AutoDestroySceneNode.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(AutoDestroySceneNode, Component, timeToLive)

void AutoDestroySceneNode::OnUpdate() {
    _currentTime += Time::Delta();
    if (_currentTime >= timeToLive)
        Object().Destroy();
}
