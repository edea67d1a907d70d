#pragma once

#include "Engine/Layout/LayoutGroup.h"

// Children on a circle, or a part of one.
class RadialLayout : public LayoutGroup {
public:
    float distance = 200;
    float startAngle = 0, minAngle = 0, maxAngle = 360;  // degrees, against the clock from the right

    Vector2 PreferredSize() const override { return {-1, -1}; }

private:
    void Arrange() override;
};
