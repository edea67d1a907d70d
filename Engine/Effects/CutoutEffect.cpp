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
    auto &size = sprite->size, &corner = sprite->drawn.min;
    effect.cutout = sprite->texture;
    float place[] = {sprite->texels.min.x - corner.x, sprite->texels.max.y + corner.y, size.x, -size.y};
    float bounds[] = {corner.x / size.x, corner.y / size.y, sprite->drawn.max.x / size.x, sprite->drawn.max.y / size.y};
    std::copy_n(place, 4, effect.cutPlace);
    std::copy_n(bounds, 4, effect.cutBounds);
}
