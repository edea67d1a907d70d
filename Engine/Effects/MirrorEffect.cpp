#include "Engine/Effects/MirrorEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(MirrorEffect, ImageEffect, horizontal, vertical)

// Mirrors the object around the middle of its area, so that it stays in the same place.
void MirrorEffect::Place(Placement& place, const Rect& area) const {
    if (horizontal) {
        place.origin += place.x * (area.min.x + area.max.x);
        place.x = -place.x;
    }
    if (vertical) {
        place.origin += place.y * (area.min.y + area.max.y);
        place.y = -place.y;
    }
}
