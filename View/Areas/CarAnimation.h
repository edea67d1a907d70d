#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Vector.h"

// Moves its object along a line again and again, beginning at the place in the template.
class CarAnimation : public Component {
public:
    Vector2 startAnimation, endAnimation;  // relative to the middle of the parent
    float duration = 10;

private:
    void OnCreated() override;
    void OnUpdate() override;
    Vector2 Middle() const;

    float _progress = 0;  // 0 at the start, 1 at the end
};
