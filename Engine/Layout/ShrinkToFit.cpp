#include "Engine/Layout/ShrinkToFit.h"

#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(ShrinkToFit, Component, room, fills)

void ShrinkToFit::OnLayout() {
    auto parent = Object().Parent();
    if (!parent)
        return;
    float scale = std::min({1.0f, parent->Size().x / room.x, parent->Size().y / room.y});
    Object().SetFittingScale(scale);
    if (fills && scale > 0)
        Object().SetSize(parent->Size() / scale);
}
