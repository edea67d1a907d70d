#pragma once

#include "Engine/Scene/Component.h"

// Moves its object to the position of the target in every frame.
class FollowMe : public Component {
public:
    Ref<SceneObject> target;

private:
    void OnLateUpdate() override;
};
