#include "Engine/Layout/LayoutGroup.h"

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(LayoutGroup, Component, padding, childAlignment, fitsWidth, fitsHeight)

// Returns the active children with the size that each should get: the size from its LayoutElement, otherwise the size that its content
// prefers, otherwise its current size.
std::vector<LayoutGroup::Child> LayoutGroup::Children() const {
    int count = Object().ChildCount();
    std::vector<Child> children;
    children.reserve(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i) {
        auto child = Object().Child(i);
        if (!child->IsActiveSelf())
            continue;

        Vector2 currentSize = child->Size();
        Vector2 preferredSize{-1, -1};  // negative: keep the current size
        if (auto content = child->Find<SizedContent>())
            preferredSize = content->PreferredSize();
        if (auto element = child->Find<LayoutElement>()) {
            if (element->ignoreLayout)
                continue;
            if (element->preferredWidth >= 0)
                preferredSize.x = element->preferredWidth;
            if (element->preferredHeight >= 0)
                preferredSize.y = element->preferredHeight;
        }

        float width = preferredSize.x >= 0 ? preferredSize.x : currentSize.x;
        float height = preferredSize.y >= 0 ? preferredSize.y : currentSize.y;
        children.push_back({child.Find(), {width, height}});
    }
    return children;
}

void LayoutGroup::ArrangeNow() {
    if (fitsWidth || fitsHeight) {
        Vector2 size = Object().Size();
        Vector2 preferredSize = PreferredSize();
        if (fitsWidth && preferredSize.x >= 0)
            size.x = preferredSize.x;
        if (fitsHeight && preferredSize.y >= 0)
            size.y = preferredSize.y;
        Object().SetSize(size);
    }
    Arrange();
}

Vector2 LayoutGroup::Inner() const { return Object().Size() - Vector2{padding.left + padding.right, padding.top + padding.bottom}; }

float LayoutGroup::StartOf(int axis, float size) const {
    // The values of Align are the places in a grid of 3 x 3, line by line.
    int column = static_cast<int>(childAlignment) % 3;
    int row = static_cast<int>(childAlignment) / 3;
    float part = static_cast<float>(axis == 0 ? column : row) / 2;  // 0 at the start, 0.5 in the middle, 1 at the end

    Vector2 inner = Inner();
    return axis == 0 ? padding.left + (inner.x - size) * part : padding.top + (inner.y - size) * part;
}

void LayoutGroup::Place(SceneObject& child, Vector2 upperLeft, Vector2 size) {
    child.SetAnchors({0, 1}, {0, 1});
    child.SetSizeDelta(size);
    Vector2 pivot = child.Pivot();
    child.SetAnchoredPosition({upperLeft.x + size.x * pivot.x, -upperLeft.y - size.y * (1 - pivot.y)});
}
