#include "Engine/Layout/ShrinkToFit.h"

#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(ShrinkToFit, Component, room, fills, covers)

void ShrinkToFit::OnLayout() {
    auto parent = Object().Parent();
    if (!parent)
        return;
    float across = parent->Size().x / room.x, up = parent->Size().y / room.y;
    float scale = covers ? std::max(across, up) : std::min({1.0f, across, up});
    Object().SetFittingScale(scale);
    if (fills && scale > 0)
        Object().SetSize(parent->Size() / scale);
}
