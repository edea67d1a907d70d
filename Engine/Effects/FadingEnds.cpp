#include "Engine/Effects/FadingEnds.h"

#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(FadingEnds, CutoutEffect, length, overhang)

bool FadingEnds::IsVisible() const { return Object().Get<ScrollRect>()->MaxOffset() > 1; }

// When the list is scrolled to its top or bottom, moves the transparent part of the sprite at this end out of view, so that the list
// doesn't fade there.
Rect FadingEnds::Area() const {
    auto list = Object().Get<ScrollRect>();
    auto area = Object().Rect();
    area.min.x -= overhang;
    area.max.x += overhang;
    area.max.y += length - std::clamp(list->Offset(), 0.0f, length);
    area.min.y -= length - std::clamp(list->MaxOffset() - list->Offset(), 0.0f, length);
    return area;
}
