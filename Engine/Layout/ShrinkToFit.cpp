#include "Engine/Layout/ShrinkToFit.h"

#include "Engine/Layout/SizedContent.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(ShrinkToFit, Component, room, largest, fills, covers)

void ShrinkToFit::OnLayout() {
    auto parent = Object().Parent();
    if (!parent)
        return;
    auto content = room.x > 0 ? Ref<SizedContent>() : Object().Find<SizedContent>();
    auto needed = content ? content->PreferredSize() : room;
    float across = parent->Size().x / needed.x, up = parent->Size().y / needed.y;
    float scale = covers ? std::max(across, up) : std::min({largest, across, up});
    Object().SetFittingScale(scale);
    if (fills && scale > 0)
        Object().SetSize(parent->Size() / scale);
}
