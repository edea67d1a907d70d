#pragma once

#include "Engine/Scene/Component.h"

// A rotating picture that shows that the game is waiting for something.
class LoadingCircle : public Component {
public:
    float rotateSpeed = 200;  // degrees a second, clockwise
    float patience = 0.2f;    // seconds until the circle appears; most waits are shorter, so it would only flash

private:
    void OnEnabled() override;
    void OnUpdate() override;
};
