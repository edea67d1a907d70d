#include "Engine/Layout/RowLayout.h"

#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(RowLayout, LayoutGroup, spacing, isVertical, isReversed, controlsSize, expands, pilesUp)

// Returns the size that just fits all children: as long as all of them together, and as wide as the widest one.
Vector2 RowLayout::PreferredSize() const {
    auto children = Children();
    Vector2 total;
    for (auto& child : children) {
        Vector2 size = controlsSize ? child.size : child.object->Size();
        total.x = isVertical ? std::max(total.x, size.x) : total.x + size.x;
        total.y = isVertical ? total.y + size.y : std::max(total.y, size.y);
    }

    if (!children.empty()) {
        float& totalLength = isVertical ? total.y : total.x;
        totalLength += spacing * static_cast<float>(children.size() - 1);
    }
    return total + Vector2{padding.left + padding.right, padding.top + padding.bottom};
}

// Places the children one after the other. If they need less than the available space, `expands` makes them longer. If they need more and
// aren't aligned at the start, the first ones would lie before the group: pilesUp puts them on top of each other at its start.
void RowLayout::Arrange() {
    auto children = Children();
    if (children.empty())
        return;
    if (isReversed)
        std::reverse(children.begin(), children.end());

    // The length is measured along the row, and the width across it.
    auto lengthOf = [this](Child& child) -> float& { return isVertical ? child.size.y : child.size.x; };
    auto widthOf = [this](Child& child) { return isVertical ? child.size.x : child.size.y; };
    const int lengthAxis = isVertical ? 1 : 0;
    const int widthAxis = isVertical ? 0 : 1;

    float length = spacing * static_cast<float>(children.size() - 1);
    for (auto& child : children) {
        if (!controlsSize)
            child.size = child.object->Size();
        length += lengthOf(child);
    }

    float availableLength = isVertical ? Inner().y : Inner().x;
    if (expands && length < availableLength) {
        float extraLength = (availableLength - length) / static_cast<float>(children.size());
        for (auto& child : children)
            lengthOf(child) += extraLength;
        length = availableLength;
    }

    float start = StartOf(lengthAxis, length);
    for (auto& child : children) {
        float across = StartOf(widthAxis, widthOf(child));
        float startOfGroup = isVertical ? padding.top : padding.left;
        float along = pilesUp ? std::max(start, startOfGroup) : start;
        Place(*child.object, isVertical ? Vector2{across, along} : Vector2{along, across}, child.size);
        start += lengthOf(child) + spacing;
    }
}
