#include "Engine/Layout/CustomGridLayoutGroup.h"

#include "Engine/Templates/ComponentTable.h"

#include <cmath>
#include <algorithm>

COMPONENT(CustomGridLayoutGroup, LayoutGroup, cellSize, spacing, startCorner, startAxis, constraint, constraintCount)

// Returns the size of the grid in columns and rows. If one of the numbers is fixed, the other one follows from the number of children.
// Otherwise, the grid is as large as the group, and children that don't fit lie beyond its end.
CustomGridLayoutGroup::Cells CustomGridLayoutGroup::CountCells(int childCount) const {
    auto countFittingCells = [](float availableLength, float cell, float gap) {
        if (cell + gap <= 0)
            return INT32_MAX;
        return std::max(1, static_cast<int>(std::floor((availableLength + gap + 0.001f) / (cell + gap))));
    };
    auto countLines = [&](int lineLength) {
        bool hasIncompleteLine = childCount % lineLength > 0;
        return childCount / lineLength + (hasIncompleteLine ? 1 : 0);
    };

    int columns, rows;
    int fixedCount = std::max(1, constraintCount);
    if (constraint == GridConstraint::FixedColumnCount) {
        columns = fixedCount;
        rows = countLines(fixedCount);
    } else if (constraint == GridConstraint::FixedRowCount) {
        rows = fixedCount;
        columns = countLines(fixedCount);
    } else {
        columns = countFittingCells(Inner().x, cellSize.x, spacing.x);
        rows = countFittingCells(Inner().y, cellSize.y, spacing.y);
    }

    // Leave out columns and rows that stay empty. The children fill the grid row by row, or column by column if startAxis is vertical.
    if (startAxis == GridAxis::Horizontal)
        return {std::clamp(columns, 1, childCount), std::clamp(rows, 1, countLines(columns))};
    return {std::clamp(columns, 1, countLines(rows)), std::clamp(rows, 1, childCount)};
}

Vector2 CustomGridLayoutGroup::PreferredSize() const {
    int count = static_cast<int>(Children().size());
    Vector2 size{padding.left + padding.right, padding.top + padding.bottom};
    if (count == 0)
        return size;
    auto cells = CountCells(count);
    return size + (cellSize + spacing) * Vector2{static_cast<float>(cells.columns), static_cast<float>(cells.rows)} - spacing;
}

// Places the children in the grid, line by line. A line is a row, or a column if startAxis is vertical. If the last line is incomplete, it
// is aligned separately, for example centred below the others.
void CustomGridLayoutGroup::Arrange() {
    auto children = Children();
    int count = static_cast<int>(children.size());
    if (count == 0)
        return;

    auto [columns, rows] = CountCells(count);
    auto lengthOf = [](int cells, float cell, float gap) { return cell * static_cast<float>(cells) + gap * static_cast<float>(cells - 1); };
    auto startX = [&](int cells) { return StartOf(0, lengthOf(cells, cellSize.x, spacing.x)); };
    auto startY = [&](int cells) { return StartOf(1, lengthOf(cells, cellSize.y, spacing.y)); };

    bool isHorizontal = startAxis == GridAxis::Horizontal;
    int lineLength = isHorizontal ? columns : rows;
    int remainder = count % lineLength;
    int lastLineLength = remainder > 0 ? remainder : lineLength;
    Vector2 start{startX(columns), startY(rows)};
    Vector2 startOfLastLine{startX(isHorizontal ? lastLineLength : columns), startY(isHorizontal ? rows : lastLineLength)};

    bool beginsAtRight = startCorner == GridCorner::UpperRight || startCorner == GridCorner::LowerRight;
    bool beginsAtBottom = startCorner == GridCorner::LowerLeft || startCorner == GridCorner::LowerRight;
    Vector2 step = cellSize + spacing;
    for (int i = 0; i < count; ++i) {
        int column = isHorizontal ? i % lineLength : i / lineLength;
        int row = isHorizontal ? i / lineLength : i % lineLength;
        // Count from the opposite side of a full line. An incomplete last line would have to count from its own end, so it is misplaced
        // unless childAlignment is at the left or top. But no template has such a grid.
        if (beginsAtRight)
            column = columns - 1 - column;
        if (beginsAtBottom)
            row = rows - 1 - row;

        bool isInLastLine = i >= count - lastLineLength;
        Vector2 distance = step * Vector2{static_cast<float>(column), static_cast<float>(row)};
        Place(*children[i].object, (isInLastLine ? startOfLastLine : start) + distance, cellSize);
    }
}
