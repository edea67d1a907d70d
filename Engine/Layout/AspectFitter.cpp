#include "Engine/Layout/AspectFitter.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(AspectFitter, Component, ratio, covers)

void AspectFitter::OnLayout() {
    auto parent = Object().Parent();
    if (!parent || ratio <= 0)
        return;
    Vector2 room = parent->Size();
    bool byWidth = (room.x / ratio > room.y) == covers;
    Object().SetSize(byWidth ? Vector2{room.x, room.x / ratio} : Vector2{room.y * ratio, room.y});
}
