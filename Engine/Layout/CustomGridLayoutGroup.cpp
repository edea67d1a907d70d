#include "Engine/Layout/CustomGridLayoutGroup.h"

#include "Engine/Templates/ComponentTable.h"

#include <cmath>
#include <algorithm>

COMPONENT(CustomGridLayoutGroup, LayoutGroup, cellSize, spacing, startCorner, startAxis, constraint, constraintCount)

// Returns how many columns and rows the children need. Their number is either fixed or depends on the space. The grid is filled line by
// line. A line is a row if startAxis is horizontal, and otherwise a column.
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
        rows = childCount <= fixedCount ? 1 : countLines(fixedCount);
    } else if (constraint == GridConstraint::FixedRowCount) {
        rows = fixedCount;
        columns = childCount <= fixedCount ? 1 : countLines(fixedCount);
    } else {
        columns = countFittingCells(Inner().x, cellSize.x, spacing.x);
        rows = countFittingCells(Inner().y, cellSize.y, spacing.y);
    }

    // Leave out columns and rows that stay empty.
    bool isLineARow = startAxis == GridAxis::Horizontal;
    int lineLength = isLineARow ? columns : rows;
    if (isLineARow)
        return {std::clamp(columns, 1, childCount), std::clamp(rows, 1, countLines(lineLength)), lineLength};
    return {std::clamp(columns, 1, countLines(lineLength)), std::clamp(rows, 1, childCount), lineLength};
}

Vector2 CustomGridLayoutGroup::PreferredSize() const {
    int count = static_cast<int>(Children().size());
    Vector2 size{padding.left + padding.right, padding.top + padding.bottom};
    if (count == 0)
        return size;
    auto cells = CountCells(count);
    return size + (cellSize + spacing) * Vector2{static_cast<float>(cells.columns), static_cast<float>(cells.rows)} - spacing;
}

// Places the children in the grid. If the last line is incomplete, it is aligned separately, for example centred below the others.
void CustomGridLayoutGroup::Arrange() {
    auto children = Children();
    int count = static_cast<int>(children.size());
    if (count == 0)
        return;

    auto [columns, rows, lineLength] = CountCells(count);
    auto lengthOf = [](int cells, float cell, float gap) { return cell * static_cast<float>(cells) + gap * static_cast<float>(cells - 1); };
    auto startX = [&](int cells) { return StartOf(0, lengthOf(cells, cellSize.x, spacing.x)); };
    auto startY = [&](int cells) { return StartOf(1, lengthOf(cells, cellSize.y, spacing.y)); };

    bool isHorizontal = startAxis == GridAxis::Horizontal;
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
        // Count from the opposite side. An incomplete last line is only at the right place then if childAlignment is at the left or top.
        if (beginsAtRight)
            column = columns - 1 - column;
        if (beginsAtBottom)
            row = rows - 1 - row;

        bool isInLastLine = i >= count - lastLineLength;
        Vector2 distance = step * Vector2{static_cast<float>(column), static_cast<float>(row)};
        Place(*children[i].object, (isInLastLine ? startOfLastLine : start) + distance, cellSize);
    }
}
