#pragma once

#include "Engine/Layout/LayoutGroup.h"

enum class GridCorner : uint8_t { UpperLeft, UpperRight, LowerLeft, LowerRight };
ENUM_NAMES(GridCorner, UpperLeft, UpperRight, LowerLeft, LowerRight)

enum class GridAxis : uint8_t { Horizontal, Vertical };
ENUM_NAMES(GridAxis, Horizontal, Vertical)

enum class GridConstraint : uint8_t { Flexible, FixedColumnCount, FixedRowCount };
ENUM_NAMES(GridConstraint, Flexible, FixedColumnCount, FixedRowCount)

// A grid of equal cells whose last, incomplete line is aligned as a line of its own.
class CustomGridLayoutGroup : public LayoutGroup {
public:
    Vector2 cellSize{100, 100}, spacing;
    GridCorner startCorner = GridCorner::UpperLeft;
    GridAxis startAxis = GridAxis::Horizontal;
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;

    Vector2 PreferredSize() const override;

private:
    struct Cells {
        int columns, rows, mainAxis;
    };
    Cells CountCells(int children) const;
    void Arrange() override;
};
