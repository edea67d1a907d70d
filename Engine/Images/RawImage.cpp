/*
 * Draws a single quad whose texture coordinates, in pixels, run from 0, 0 to the texture's full
 * size.
 */
#include "Engine/Images/RawImage.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Templates/ComponentTable.h"

COMPONENT(RawImage, Graphic)

void RawImage::OnDraw(DrawList& list, float alpha) {
    Vector2 size = Textures::SizeOf(texture);
    if (colour.a * alpha > 0)
        list.AddQuad(Place(), Object().Rect(), texture, {{}, size}, PackColour(colour, alpha));
}
