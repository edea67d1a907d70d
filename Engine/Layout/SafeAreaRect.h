#pragma once

#include "Engine/Scene/Component.h"

// A rectangle that keeps clear of notches and rounded corners.
class SafeAreaRect : public Component {
public:
    bool fixTop = true, fixBottom = true;
    float bottomMultiplier = 1;

private:
    void OnLayout() override;
};
