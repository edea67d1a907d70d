#pragma once

#include "Engine/Scene/Component.h"

// Rocks gently between two angles.
class BoatAnimation : public Component {
public:
    float start = 0, end = 0;  // degrees
    float duration = 3;        // from one to the other

private:
    void OnUpdate() override;

    float _time = 0;
};
