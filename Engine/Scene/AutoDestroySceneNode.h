#pragma once

#include "Engine/Scene/Component.h"

// Destroys its object after some time. For effects that play once.
class AutoDestroySceneNode : public Component {
public:
    float timeToLive = 0.75f;  // seconds

private:
    void OnUpdate() override;
    float _currentTime = 0;
};
