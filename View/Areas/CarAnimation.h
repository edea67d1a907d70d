#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Vector.h"

// Drives past, again and again, from the place where the template put it.
class CarAnimation : public Component {
public:
    Vector2 startAnimation, endAnimation;  // places in its parent
    float duration = 10;

private:
    void OnCreated() override;
    void OnUpdate() override;

    float _driven = 0;  // 0 at the start, 1 at the end
};
