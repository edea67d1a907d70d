#pragma once

#include "Engine/Scene/Component.h"

// Lies wherever its target lies.
class FollowMe : public Component {
public:
    Ref<SceneObject> target;

private:
    void OnLateUpdate() override;
};
