#include "Engine/Layout/Layout.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <numbers>

COMPONENT(LayoutElement, Component, preferredWidth, preferredHeight, ignoreLayout)
COMPONENT(LayoutGroup, Component, padding, childAlignment, fitsWidth, fitsHeight)
COMPONENT(RowLayout, LayoutGroup, spacing, isVertical, isReversed, controlsSize, expands, pilesUp)
COMPONENT(CustomGridLayoutGroup, LayoutGroup, cellSize, spacing, startCorner, startAxis, constraint, constraintCount)
COMPONENT(RadialLayout, LayoutGroup, distance, startAngle, minAngle, maxAngle)
COMPONENT(MaxSizeLayoutElement, Component, maxWidth, maxHeight)
COMPONENT(AspectFitter, Component, ratio, covers)
COMPONENT(ShrinkToFit, Component, room, fills)
COMPONENT(SafeAreaRect, Component, fixTop, fixBottom, bottomMultiplier)

// ---- groups

std::vector<LayoutGroup::Child> LayoutGroup::Children() const {
    std::vector<Child> children;
    for (auto& child : Object().Children()) {
        if (!child->IsActiveSelf())
            continue;
        Vector2 size = child->Size();
        Vector2 wish{-1, -1};
        if (auto content = child->Find<SizedContent>())
            wish = content->PreferredSize();
        if (auto element = child->Find<LayoutElement>()) {
            if (element->ignoreLayout)
                continue;
            if (element->preferredWidth >= 0)
                wish.x = element->preferredWidth;
            if (element->preferredHeight >= 0)
                wish.y = element->preferredHeight;
        }
        children.push_back({child.Find(), {wish.x >= 0 ? wish.x : size.x, wish.y >= 0 ? wish.y : size.y}});
    }
    return children;
}

void LayoutGroup::ArrangeNow() {
    if (fitsWidth || fitsHeight) {
        Vector2 size = Object().Size(), wish = PreferredSize();
        Object().SetSize({fitsWidth && wish.x >= 0 ? wish.x : size.x, fitsHeight && wish.y >= 0 ? wish.y : size.y});
    }
    Arrange();
}

Vector2 LayoutGroup::Inner() const { return Object().Size() - Vector2{padding.left + padding.right, padding.top + padding.bottom}; }

float LayoutGroup::StartOf(int axis, float size) const {
    int place = static_cast<int>(childAlignment);
    float part = static_cast<float>(axis == 0 ? place % 3 : place / 3) / 2;
    Vector2 inner = Inner();
    return axis == 0 ? padding.left + (inner.x - size) * part : padding.top + (inner.y - size) * part;
}

void LayoutGroup::Place(SceneObject& child, Vector2 upperLeft, Vector2 size) {
    child.SetAnchors({0, 1}, {0, 1});
    child.SetSizeDelta(size);
    Vector2 pivot = child.Pivot();
    child.SetAnchoredPosition({upperLeft.x + size.x * pivot.x, -upperLeft.y - size.y * (1 - pivot.y)});
}

// ---- rows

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

// ---- grids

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

// ---- circles

void RadialLayout::Arrange() {
    auto children = Children();
    float span = maxAngle - minAngle;
    // A full circle comes back to its start; a part of one ends with its last child.
    float gaps = static_cast<float>(children.size()) - (std::abs(span) >= 360 ? 0.0f : 1.0f);
    for (size_t i = 0; i < children.size(); ++i) {
        float angle = startAngle + minAngle + (gaps > 0 ? span * static_cast<float>(i) / gaps : 0);
        float radians = angle * std::numbers::pi_v<float> / 180;
        auto& child = *children[i].object;
        child.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        child.SetAnchoredPosition({std::cos(radians) * distance, std::sin(radians) * distance});
    }
}

// ---- single rectangles

void MaxSizeLayoutElement::OnLateUpdate() {
    auto element = Object().Find<LayoutElement>();
    if (!element)
        return;
    Vector2 size = Object().SizeDelta();
    if (maxWidth != 0 && size.x > maxWidth)
        element->preferredWidth = maxWidth;
    if (maxHeight != 0 && size.y > maxHeight)
        element->preferredHeight = maxHeight;
}

void AspectFitter::OnLayout() {
    auto parent = Object().Parent();
    if (!parent || ratio <= 0)
        return;
    Vector2 room = parent->Size();
    bool byWidth = (room.x / ratio > room.y) == covers;
    Object().SetSize(byWidth ? Vector2{room.x, room.x / ratio} : Vector2{room.y * ratio, room.y});
}

void ShrinkToFit::OnLayout() {
    auto parent = Object().Parent();
    if (!parent)
        return;
    float scale = std::min({1.0f, parent->Size().x / room.x, parent->Size().y / room.y});
    Object().SetFittingScale(scale);
    if (fills && scale > 0)
        Object().SetSize(parent->Size() / scale);
}

void SafeAreaRect::OnLayout() {
    auto safe = World::Get().SafeArea();
    Vector2 screen = World::Get().ScreenSize();
    Vector2 min = Object().AnchorMin(), max = Object().AnchorMax();
    if (fixBottom)
        min = {safe.min.x / screen.x * bottomMultiplier, safe.min.y / screen.y * bottomMultiplier};
    if (fixTop)
        max = {safe.max.x / screen.x, safe.max.y / screen.y};
    Object().SetAnchors(min, max);
    if (Object().SizeDelta() != Vector2{} || Object().AnchoredPosition() != Vector2{}) {
        Object().SetSizeDelta({});
        Object().SetAnchoredPosition({});
    }
}
