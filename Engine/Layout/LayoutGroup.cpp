#include "Engine/Layout/LayoutGroup.h"

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(LayoutGroup, Component, padding, childAlignment, fitsWidth, fitsHeight)

std::vector<LayoutGroup::Child> LayoutGroup::Children() const {
    int count = Object().ChildCount();
    std::vector<Child> children;
    children.reserve(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i) {
        auto child = Object().Child(i);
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
