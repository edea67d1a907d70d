#include "Engine/Effects/CutoutEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(CutoutEffect, ImageEffect, spriteName)

Rect CutoutEffect::Area() const { return Object().Rect(); }

// Cuts the pictures of this object to the shape of a sprite that covers the object. Tells the shader where the sprite is in its texture,
// and which part of the object it covers, because transparent edges of the sprite aren't stored.
void CutoutEffect::Change(QuadEffect& effect) const {
    auto* sprite = SpriteAtlas::Find(spriteName);
    if (!sprite)
        return;

    effect.SetArea(Graphic::PlaceOf(Object()), Area());
    effect.cutout = sprite->texture;
    auto &size = sprite->size, &drawnMin = sprite->drawn.min, &drawnMax = sprite->drawn.max;
    // The texture only contains the visible part of the sprite, at `texels`. Calculate where the lower left corner of the whole sprite
    // would be. In the texture, y grows downwards, so the height is negative.
    float left = sprite->texels.min.x - drawnMin.x, bottom = sprite->texels.max.y + drawnMin.y;
    float place[] = {left, bottom, size.x, -size.y};
    // The visible part of the sprite: left, bottom, right and top, from 0 to 1.
    float bounds[] = {drawnMin.x / size.x, drawnMin.y / size.y, drawnMax.x / size.x, drawnMax.y / size.y};
    std::copy_n(place, 4, effect.cutPlace);
    std::copy_n(bounds, 4, effect.cutBounds);
}
