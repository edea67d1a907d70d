#include "Engine/Effects/CutoutEffect.h"

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>

COMPONENT(CutoutEffect, ImageEffect, spriteName)

Rect CutoutEffect::Area() const { return Object().Rect(); }

void CutoutEffect::Change(QuadEffect& effect) const {
    auto* sprite = SpriteAtlas::Find(spriteName);
    if (!sprite)
        return;

    effect.SetArea(Graphic::PlaceOf(Object()), Area());
    effect.cutout = sprite->texture;
    auto &size = sprite->size, &drawnMin = sprite->drawn.min, &drawnMax = sprite->drawn.max;
    float place[] = {sprite->texels.min.x - drawnMin.x, sprite->texels.max.y + drawnMin.y, size.x, -size.y};
    float bounds[] = {drawnMin.x / size.x, drawnMin.y / size.y, drawnMax.x / size.x, drawnMax.y / size.y};
    std::copy_n(place, 4, effect.cutPlace);
    std::copy_n(bounds, 4, effect.cutBounds);
}
