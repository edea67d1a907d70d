#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

// Level files contain the numbers: never change one.
ENUM(DoughOrientation, int32_t, Vertical = 0, Horizontal = 1)

struct DoughSettings final : TableElementSettings {
    DoughSettings() { ElementType = TableElementType::Dough; }

    int32_t Retreats = 3;  // steps by which the dough shrinks before it returns to its full size
    DoughOrientation Orientation = DoughOrientation::Vertical;
    float RetreatSize = 50;
    RECORD_OF_BASE(DoughSettings, TableElementSettings, Retreats, Orientation, RetreatSize)

    // Returns the direction in which the dough shrinks, including its rotation, as a unit vector.
    Vector2 ShrinkDirection() const {
        auto right = RotatedRect::DirectionOf(RotationInRadians());
        return Orientation == DoughOrientation::Horizontal ? right : Vector2{-right.y, right.x};
    }
    std::unique_ptr<TableElementSettings> Clone() const override { return std::make_unique<DoughSettings>(*this); }
    bool RestacksCards() const override { return true; }
};
