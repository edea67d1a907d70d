#include "Engine/Images/Perspective.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(PerspectiveFloor, AtlasImage, tilingX, tilingY, angle)
COMPONENT(PerspectiveWall, Graphic, wallSprite, tilingX, tilingY, topLeft, topRight, bottomLeft, bottomRight)

namespace {
// Draws tiles on a shape that is seen in perspective. `toShape` converts coordinates from 0, 0 (lower left) to 1, 1 into positions on the
// shape. Only the corners of a quad are exactly where they should be, so each tile consists of several quads.
template <class Shape>
void DrawTiles(DrawList& list, const Sprite& sprite, float tilingX, float tilingY, uint32_t colour, Shape toShape) {
    constexpr int QuadsPerTile = 4;  // in each direction; even, so that a line through the middle of a tile lies on edges and is straight
    constexpr float MaxTiles = 64;
    float columns = std::clamp(tilingX, 0.0f, MaxTiles) * QuadsPerTile, rows = std::clamp(tilingY, 0.0f, MaxTiles) * QuadsPerTile;
    auto& texels = sprite.texels;
    Vector2 quadTexels = texels.Size() / QuadsPerTile;

    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            float right = std::min(x + 1.0f, columns), top = std::min(y + 1.0f, rows);  // the last quads may be cut off
            Vector2 from{texels.min.x + x % QuadsPerTile * quadTexels.x, texels.max.y - y % QuadsPerTile * quadTexels.y};
            Vector2 to{from.x + (right - x) * quadTexels.x, from.y - (top - y) * quadTexels.y};
            list.AddQuad(sprite.texture, {{toShape(x / columns, y / rows), from, colour},
                                          {toShape(x / columns, top / rows), {from.x, to.y}, colour},
                                          {toShape(right / columns, top / rows), to, colour},
                                          {toShape(right / columns, y / rows), {to.x, from.y}, colour}});
        }
}
}  // namespace

// Draws a tiled floor that becomes narrower towards the top, as if it was seen from its lower edge.
void PerspectiveFloor::OnDraw(DrawList& list, float alpha) {
    auto* sprite = GetSprite();
    if (!sprite || colour.a * alpha <= 0)
        return;

    auto place = Place();
    Rect area = Object().Rect();
    Vector2 size = area.Size();
    float topWidth = size.x;
    float bottomWidth = topWidth + 2 * size.y * std::tan(angle * std::numbers::pi_v<float> / 180);
    if (!(bottomWidth > 0))  // also for a width that isn't a number
        return;

    float topScale = topWidth / bottomWidth;
    auto toFloor = [&](float x, float y) {
        // The height, from 0 to 1, at which the part `y` of the way from the near to the far edge appears. In perspective, the floor looks
        // 1 / d as wide at the distance d = 1 + y * (1 / topScale - 1). The height grows as this width shrinks, so it is (1 - 1 / d) / (1 -
        // topScale), simplified.
        float height = y / std::max(topScale + y * (1 - topScale), 0.001f);
        float width = std::lerp(bottomWidth, topWidth, height);
        return place({area.Centre().x + (x - 0.5f) * width, area.min.y + height * size.y});
    };
    DrawTiles(list, *sprite, tilingX, tilingY, PackColour(colour, alpha), toFloor);
}

// Draws a tiled wall between four objects that mark its corners.
void PerspectiveWall::OnDraw(DrawList& list, float alpha) {
    auto* sprite = SpriteAtlas::Find(wallSprite);
    if (!sprite || !topLeft || !topRight || !bottomLeft || !bottomRight || colour.a * alpha <= 0)
        return;

    Vector2 lowerLeft = bottomLeft->Position().Flat(), lowerRight = bottomRight->Position().Flat();
    Vector2 upperLeft = topLeft->Position().Flat(), upperRight = topRight->Position().Flat();
    auto toWall = [&](float x, float y) {
        Vector2 lower = lowerLeft + (lowerRight - lowerLeft) * x;
        Vector2 upper = upperLeft + (upperRight - upperLeft) * x;
        return lower + (upper - lower) * y;
    };
    DrawTiles(list, *sprite, tilingX, tilingY, PackColour(colour, alpha), toWall);
}
