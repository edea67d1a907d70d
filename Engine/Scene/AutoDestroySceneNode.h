#pragma once

#include "Engine/Scene/Component.h"

// Takes its object away after a while: an effect that has played.
class AutoDestroySceneNode : public Component {
public:
    float timeToLive = 0.75f;  // seconds

private:
    void OnUpdate() override;
    float _currentTime = 0;
};
