#include "Engine/Images/Perspective.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(PerspectiveFloor, AtlasImage, tilingX, tilingY, angle)
COMPONENT(PerspectiveWall, Graphic, wallSprite, tilingX, tilingY, topLeft, topRight, bottomLeft, bottomRight)

namespace {
// Draws tiles on a shape. `at` converts coordinates from 0, 0 (lower left) to 1, 1 into positions on the shape. Each tile consists of a
// few quads, which is precise enough for the perspective: lines are slightly bent inside a quad, but straight along its edges. The number
// of quads is even, so that a line through the middle of a tile is straight.
template <class Shape>
void DrawTiles(DrawList& list, const Sprite& sprite, float tilingX, float tilingY, uint32_t colour, Shape at) {
    constexpr int pieces = 4;
    constexpr float most = 64;
    float across = std::clamp(tilingX, 0.0f, most) * pieces, up = std::clamp(tilingY, 0.0f, most) * pieces;
    auto& texels = sprite.texels;
    Vector2 step = texels.Size() / pieces;
    for (int y = 0; y < up; ++y)
        for (int x = 0; x < across; ++x) {
            float right = std::min(x + 1.0f, across), top = std::min(y + 1.0f, up);
            Vector2 from{texels.min.x + x % pieces * step.x, texels.max.y - y % pieces * step.y};
            Vector2 to{from.x + (right - x) * step.x, from.y - (top - y) * step.y};
            list.AddQuad(sprite.texture, {{at(x / across, y / up), from, colour},
                                          {at(x / across, top / up), {from.x, to.y}, colour},
                                          {at(right / across, top / up), to, colour},
                                          {at(right / across, y / up), {to.x, from.y}, colour}});
        }
}
}  // namespace

void PerspectiveFloor::OnDraw(DrawList& list, float alpha) {
    auto* sprite = GetSprite();
    if (!sprite || colour.a * alpha <= 0)
        return;
    auto place = Place();
    Rect area = Object().Rect();
    Vector2 size = area.Size();
    float bottom = size.x + 2 * size.y * std::tan(angle * std::numbers::pi_v<float> / 180);
    if (!(bottom > 0))
        return;
    float depth = size.x / bottom;  // the scale at the upper edge, compared to the lower one
    DrawTiles(list, *sprite, tilingX, tilingY, PackColour(colour, alpha), [&](float x, float y) {
        float height = y / std::max(depth + y * (1 - depth), 0.001f);
        float width = std::lerp(bottom, size.x, height);
        return place({area.Centre().x + (x - 0.5f) * width, area.min.y + height * size.y});
    });
}

void PerspectiveWall::OnDraw(DrawList& list, float alpha) {
    auto* sprite = SpriteAtlas::Find(wallSprite);
    if (!sprite || !topLeft || !topRight || !bottomLeft || !bottomRight || colour.a * alpha <= 0)
        return;
    Vector2 corners[4];
    for (int i = 0; auto& marker : {bottomLeft, bottomRight, topLeft, topRight})
        corners[i++] = marker->Position().Flat();
    DrawTiles(list, *sprite, tilingX, tilingY, PackColour(colour, alpha), [&](float x, float y) {
        auto below = corners[0] + (corners[1] - corners[0]) * x, above = corners[2] + (corners[3] - corners[2]) * x;
        return below + (above - below) * y;
    });
}
