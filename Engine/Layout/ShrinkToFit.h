#pragma once

#include "Engine/Scene/Component.h"
#include "Utility/Vector.h"

// Scales its object down if the parent is smaller than `room`. Scales it up to `largest` if the parent is larger.
class ShrinkToFit : public Component {
public:
    Vector2 room{1080, 1920};  // 0, 0: the preferred size of its content
    float largest = 1;
    bool fills = false;  // resizes the object so that it still fills the parent after scaling

private:
    void OnEnabled() override { OnLayout(); }  // so that objects below it that start now, such as a list, see the right size
    void OnLayout() override;
};
