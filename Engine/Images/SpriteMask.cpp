/*
 * Draws the sprite into a mask that applies until OnSubtreeDrawn() ends it.
 */
#include "Engine/Images/SpriteMask.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(SpriteMask, AtlasImage)

void SpriteMask::OnDraw(DrawList& list, float alpha) {
    list.BeginMask();
    // Passes 1 instead of `alpha`, so fading doesn't weaken the mask.
    AtlasImage::OnDraw(list, 1);
    list.UseMask();
}

void SpriteMask::OnSubtreeDrawn(DrawList& list) { list.EndMask(); }
