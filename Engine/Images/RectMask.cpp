/*
 * Begins a clip when the object is drawn and ends it after its subtree, so the two calls must stay
 * paired.
 */
#include "Engine/Images/RectMask.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(RectMask, Graphic, padding)

Rect RectMask::Area() const {
    Rect area = Window().Rect();
    return {{area.min.x + padding.left, area.min.y + padding.bottom}, {area.max.x - padding.right, area.max.y - padding.top}};
}

// Area() is in the window's local coordinates, so the clip needs the window's placement.
void RectMask::OnDraw(DrawList& list, float alpha) { list.BeginClip(window ? PlaceOf(*window) : Place(), Area()); }

void RectMask::OnSubtreeDrawn(DrawList& list) { list.EndClip(); }

bool RectMask::HidesChildrenAt(Vector2 worldPoint) const { return !Area().Contains(Window().ToLocal(worldPoint).Flat()); }
