#pragma once

#include "Engine/Scene/Component.h"

// Keeps its object inside the safe area of the screen, away from notches and rounded corners.
class SafeAreaRect : public Component {
public:
    bool fixTop = true, fixBottom = true;
    float bottomMultiplier = 1;

private:
    void OnLayout() override;
};
