#include "Engine/Layout/ShrinkToFit.h"

#include "Engine/Layout/SizedContent.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(ShrinkToFit, Component, room, largest, fills)

// Scales the object so that everything in it fits into the parent, for example a popup on a wide screen. `room` is the size that the object
// needs. If it is 0, the content is measured instead. If there is no content either, the scale is `largest`.
void ShrinkToFit::OnLayout() {
    auto parent = Object().Parent();
    if (!parent)
        return;

    auto neededSize = room;
    auto content = room.x > 0 ? Ref<SizedContent>() : Object().Find<SizedContent>();
    if (content)
        neededSize = content->PreferredSize();

    // If neededSize is 0, the divisions return infinity, and `largest` remains.
    float scale = std::min({largest, parent->Size().x / neededSize.x, parent->Size().y / neededSize.y});
    Object().SetFittingScale(scale);
    if (fills && scale > 0)  // with this size, the scaled object is as large as the parent
        Object().SetSize(parent->Size() / scale);
}
