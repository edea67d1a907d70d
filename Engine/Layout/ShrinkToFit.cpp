#include "Engine/Layout/ShrinkToFit.h"

#include "Engine/Layout/SizedContent.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(ShrinkToFit, Component, room, largest, fills)

void ShrinkToFit::OnLayout() {
    auto parent = Object().Parent();
    if (!parent)
        return;

    auto content = room.x > 0 ? Ref<SizedContent>() : Object().Find<SizedContent>();
    auto neededSize = content ? content->PreferredSize() : room;
    float scale = std::min({largest, parent->Size().x / neededSize.x, parent->Size().y / neededSize.y});
    Object().SetFittingScale(scale);
    if (fills && scale > 0)
        Object().SetSize(parent->Size() / scale);
}
