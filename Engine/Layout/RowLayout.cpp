#include "Engine/Layout/RowLayout.h"

#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(RowLayout, LayoutGroup, spacing, isVertical, isReversed, controlsSize, expands, pilesUp)

Vector2 RowLayout::PreferredSize() const {
    auto children = Children();
    Vector2 all;
    for (auto& child : children) {
        Vector2 size = controlsSize ? child.size : child.object->Size();
        all.x = isVertical ? std::max(all.x, size.x) : all.x + size.x;
        all.y = isVertical ? all.y + size.y : std::max(all.y, size.y);
    }
    if (!children.empty())
        (isVertical ? all.y : all.x) += spacing * static_cast<float>(children.size() - 1);
    return all + Vector2{padding.left + padding.right, padding.top + padding.bottom};
}

void RowLayout::Arrange() {
    auto children = Children();
    if (children.empty())
        return;
    if (isReversed)
        std::reverse(children.begin(), children.end());
    float length = spacing * static_cast<float>(children.size() - 1);
    for (auto& child : children) {
        if (!controlsSize)
            child.size = child.object->Size();
        length += isVertical ? child.size.y : child.size.x;
    }
    float inner = isVertical ? Inner().y : Inner().x;
    if (expands && length < inner) {
        float more = (inner - length) / static_cast<float>(children.size());
        for (auto& child : children)
            (isVertical ? child.size.y : child.size.x) += more;
        length = inner;
    }
    float along = StartOf(isVertical, length);
    for (auto& child : children) {
        float across = StartOf(!isVertical, isVertical ? child.size.x : child.size.y);
        float place = pilesUp ? std::max(along, isVertical ? padding.top : padding.left) : along;
        Place(*child.object, isVertical ? Vector2{across, place} : Vector2{place, across}, child.size);
        along += (isVertical ? child.size.y : child.size.x) + spacing;
    }
}
