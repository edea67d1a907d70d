#pragma once

#include "Engine/Layout/LayoutGroup.h"

ENUM(GridCorner, uint8_t, UpperLeft, UpperRight, LowerLeft, LowerRight)

ENUM(GridAxis, uint8_t, Horizontal, Vertical)

ENUM(GridConstraint, uint8_t, Flexible, FixedColumnCount, FixedRowCount)

// A grid of equal cells. Aligns the last line separately if it is incomplete.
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
        int columns, rows;
    };
    Cells CountCells(int childCount) const;
    void Arrange() override;
};
