#include "Engine/Layout/AspectFitter.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(AspectFitter, Component, ratio, covers)

// Gives the object a fixed ratio of width to height. It either covers the whole parent, or is as large as fits inside.
void AspectFitter::OnLayout() {
    auto parent = Object().Parent();
    if (!parent || ratio <= 0)
        return;

    Vector2 parentSize = parent->Size();
    bool hasParentsWidth = (parentSize.x / ratio > parentSize.y) == covers;
    Object().SetSize(hasParentsWidth ? Vector2{parentSize.x, parentSize.x / ratio} : Vector2{parentSize.y * ratio, parentSize.y});
}
