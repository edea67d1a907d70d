#include "Engine/Layout/CustomGridLayoutGroup.h"

#include "Engine/Templates/ComponentTable.h"

#include <cmath>
#include <algorithm>

COMPONENT(CustomGridLayoutGroup, LayoutGroup, cellSize, spacing, startCorner, startAxis, constraint, constraintCount)

CustomGridLayoutGroup::Cells CustomGridLayoutGroup::CountCells(int count) const {
    auto fitting = [](float room, float cell, float gap) {
        return cell + gap <= 0 ? INT32_MAX : std::max(1, static_cast<int>(std::floor((room + gap + 0.001f) / (cell + gap))));
    };
    auto lines = [&](int cells) { return count / cells + (count % cells > 0); };
    int x, y, fixed = std::max(1, constraintCount);
    if (constraint == GridConstraint::FixedColumnCount) {
        x = fixed;
        y = count <= fixed ? 1 : lines(fixed);
    } else if (constraint == GridConstraint::FixedRowCount) {
        y = fixed;
        x = count <= fixed ? 1 : lines(fixed);
    } else {
        x = fitting(Inner().x, cellSize.x, spacing.x);
        y = fitting(Inner().y, cellSize.y, spacing.y);
    }
    if (startAxis == GridAxis::Horizontal)
        return {std::clamp(x, 1, count), std::clamp(y, 1, lines(x)), x};
    return {std::clamp(x, 1, lines(y)), std::clamp(y, 1, count), y};
}

Vector2 CustomGridLayoutGroup::PreferredSize() const {
    int count = static_cast<int>(Children().size());
    Vector2 size{padding.left + padding.right, padding.top + padding.bottom};
    if (count == 0)
        return size;
    auto cells = CountCells(count);
    return size + (cellSize + spacing) * Vector2{static_cast<float>(cells.columns), static_cast<float>(cells.rows)} - spacing;
}

void CustomGridLayoutGroup::Arrange() {
    auto children = Children();
    int count = static_cast<int>(children.size());
    if (count == 0)
        return;
    auto [columns, rows, mainAxis] = CountCells(count);
    Vector2 step = cellSize + spacing;
    auto startOf = [&](int axis, int cells) {
        auto along = [&](float cell, float gap) { return cell * static_cast<float>(cells) + gap * static_cast<float>(cells - 1); };
        return StartOf(axis, axis == 0 ? along(cellSize.x, spacing.x) : along(cellSize.y, spacing.y));
    };
    bool isHorizontal = startAxis == GridAxis::Horizontal;
    int last = count % mainAxis ? count % mainAxis : mainAxis;
    Vector2 start{startOf(0, columns), startOf(1, rows)};
    Vector2 lastStart{startOf(0, isHorizontal ? last : columns), startOf(1, isHorizontal ? rows : last)};
    for (int i = 0; i < count; ++i) {
        int x = isHorizontal ? i % mainAxis : i / mainAxis;
        int y = isHorizontal ? i / mainAxis : i % mainAxis;
        if (startCorner == GridCorner::UpperRight || startCorner == GridCorner::LowerRight)
            x = columns - 1 - x;
        if (startCorner == GridCorner::LowerLeft || startCorner == GridCorner::LowerRight)
            y = rows - 1 - y;
        Place(*children[i].object, (i < count - last ? start : lastStart) + step * Vector2{static_cast<float>(x), static_cast<float>(y)},
              cellSize);
    }
}
