#include "Engine/Effects/FadingEnds.h"

#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(FadingEnds, CutoutEffect, length, overhang)

bool FadingEnds::IsVisible() const { return Object().Get<ScrollRect>()->MaxOffset() > 1; }

// At the very end of the list the clear part lies outside.
Rect FadingEnds::Area() const {
    auto list = Object().Get<ScrollRect>();
    auto area = Object().Rect();
    area.min.x -= overhang;
    area.max.x += overhang;
    area.max.y += length - std::clamp(list->Offset(), 0.0f, length);
    area.min.y -= length - std::clamp(list->MaxOffset() - list->Offset(), 0.0f, length);
    return area;
}
