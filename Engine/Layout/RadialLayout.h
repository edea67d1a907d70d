#pragma once

#include "Engine/Layout/LayoutGroup.h"

// Arranges its children on a circle or a part of it.
class RadialLayout : public LayoutGroup {
public:
    float distance = 200;
    float startAngle = 0, minAngle = 0, maxAngle = 360;  // degrees, counterclockwise from the right

    Vector2 PreferredSize() const override { return {-1, -1}; }

private:
    void Arrange() override;
};
