#pragma once

#include "Engine/Scene/Component.h"

// Turns while something is being waited for.
class LoadingCircle : public Component {
public:
    float rotateSpeed = 200;  // degrees a second, clockwise

private:
    void OnUpdate() override;
};
