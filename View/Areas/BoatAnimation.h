#pragma once

#include "Engine/Scene/Component.h"

// Rocks its object gently between two angles.
class BoatAnimation : public Component {
public:
    float start = 0, end = 0;  // degrees
    float duration = 3;        // seconds from one angle to the other

private:
    void OnUpdate() override;

    float _time = 0;
};
