#include "Engine/Images/SpriteShape.h"

#include "Engine/Graphics/Polygon.h"
#include "Utility/List.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Draws a part of the sprite so that it fills an area of the object. The part is given in pixels of the whole picture, from its lower left
// corner. The texture only contains the visible pixels of the picture, `drawn`, and there y grows downwards.
void SpriteShape::AddPart(const Rect& area, const Rect& part) {
    auto& drawn = _sprite.drawn;
    Rect visible{{std::max(part.min.x, drawn.min.x), std::max(part.min.y, drawn.min.y)},
                 {std::min(part.max.x, drawn.max.x), std::min(part.max.y, drawn.max.y)}};
    if (visible.min.x >= visible.max.x || visible.min.y >= visible.max.y)
        return;

    Vector2 partSize = part.Size();
    Vector2 scale{area.Size().x / partSize.x, area.Size().y / partSize.y};
    Rect visibleArea{area.min + (visible.min - part.min) * scale, area.min + (visible.max - part.min) * scale};
    auto& texels = _sprite.texels;
    Rect visibleTexels{{texels.min.x + visible.min.x - drawn.min.x, texels.max.y - (visible.max.y - drawn.min.y)},
                       {texels.min.x + visible.max.x - drawn.min.x, texels.max.y - (visible.min.y - drawn.min.y)}};
    _list.AddQuad(_place, visibleArea, _sprite.texture, visibleTexels, _colour);
}

// Draws the sprite in nine parts, so that its borders keep their width when the area is larger than the sprite.
void SpriteShape::AddSliced(const Rect& area, float scale) {
    Vector2 spriteSize = _sprite.size, areaSize = area.Size();
    float left = _sprite.left, right = _sprite.right, top = _sprite.top, bottom = _sprite.bottom;
    // Make the borders smaller if they don't fit into the rectangle.
    float scaleX = std::min(scale, left + right > 0 ? areaSize.x / (left + right) : scale);
    float scaleY = std::min(scale, top + bottom > 0 ? areaSize.y / (top + bottom) : scale);

    // The edges of the three columns and rows, in the sprite and in the area.
    float fromX[] = {0, left, spriteSize.x - right, spriteSize.x}, fromY[] = {0, bottom, spriteSize.y - top, spriteSize.y};
    float toX[] = {area.min.x, area.min.x + left * scaleX, area.max.x - right * scaleX, area.max.x};
    float toY[] = {area.min.y, area.min.y + bottom * scaleY, area.max.y - top * scaleY, area.max.y};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            bool isEmpty = fromX[x] >= fromX[x + 1] || fromY[y] >= fromY[y + 1] || toX[x] >= toX[x + 1] || toY[y] >= toY[y + 1];
            if (!isEmpty)
                AddPart({{toX[x], toY[y]}, {toX[x + 1], toY[y + 1]}}, {{fromX[x], fromY[y]}, {fromX[x + 1], fromY[y + 1]}});
        }
}

namespace {
// A column or row of a tiled picture: its start and end in the sprite, and its start and end in the area.
struct Strip {
    float spriteStart, spriteEnd, start, end;

    bool IsEmpty() const { return spriteStart >= spriteEnd; }
};

// Divides one axis of a tiled picture: a border, the repeated middle, and the other border. The middle is repeated a whole number of
// times, stretched or compressed a little to fit. Returns no strips if there is no room for the middle.
List<Strip, 16> DivideAxis(float spriteSize, float startBorder, float endBorder, float start, float end, float scale) {
    float middleStart = start + startBorder * scale, middleEnd = end - endBorder * scale;
    float middleLength = (spriteSize - startBorder - endBorder) * scale;
    if (middleLength < 1 || middleStart >= middleEnd)
        return {};

    float copies = std::max(1.0f, std::round((middleEnd - middleStart) / middleLength));
    float copyLength = (middleEnd - middleStart) / copies;
    List<Strip, 16> strips;
    strips.push_back({0, startBorder, start, middleStart});
    for (float i = 0; i < copies; ++i)
        strips.push_back({startBorder, spriteSize - endBorder, middleStart + i * copyLength, middleStart + (i + 1) * copyLength});
    strips.push_back({spriteSize - endBorder, spriteSize, middleEnd, end});
    return strips;
}
}  // namespace

// Fills the area with a sprite that has borders: draws the borders once at the edges, and repeats the middle between them.
void SpriteShape::AddWithRepeatedMiddle(const Rect& area, float scale) {
    auto columns = DivideAxis(_sprite.size.x, _sprite.left, _sprite.right, area.min.x, area.max.x, scale);
    auto rows = DivideAxis(_sprite.size.y, _sprite.bottom, _sprite.top, area.min.y, area.max.y, scale);
    if (columns.empty() || rows.empty()) {
        AddSliced(area, scale);  // the area only has room for the borders, and AddSliced() makes them smaller if necessary
        return;
    }

    for (auto& row : rows)
        for (auto& column : columns)
            if (!row.IsEmpty() && !column.IsEmpty())
                AddPart({{column.start, row.start}, {column.end, row.end}},
                        {{column.spriteStart, row.spriteStart}, {column.spriteEnd, row.spriteEnd}});
}

// Fills the area with copies of the sprite.
void SpriteShape::AddTiled(const Rect& area, float scale) {
    bool hasSideBorders = _sprite.left + _sprite.right > 0;  // with borders only at the top and bottom, the whole sprite is repeated
    if (hasSideBorders) {
        AddWithRepeatedMiddle(area, scale);
        return;
    }

    Vector2 tile = _sprite.size * scale;
    if (tile.x < 1 || tile.y < 1)
        return;
    for (float y = area.min.y; y < area.max.y; y += tile.y)
        for (float x = area.min.x; x < area.max.x; x += tile.x) {
            Vector2 size{std::min(tile.x, area.max.x - x), std::min(tile.y, area.max.y - y)};  // the last tiles are cut off
            AddPart({{x, y}, Vector2{x, y} + size}, {{}, size / scale});
        }
}

// Draws only a part of the sprite, as for a progress bar. `amount` is the visible part, from 0 to 1.
void SpriteShape::AddFilled(const Rect& area, bool isVertical, bool fromEnd, float amount) {
    auto cut = [&](Rect rect) {
        float& start = isVertical ? rect.min.y : rect.min.x;
        float& end = isVertical ? rect.max.y : rect.max.x;
        float length = (end - start) * amount;
        if (fromEnd)
            start = end - length;
        else
            end = start + length;
        return rect;
    };

    AddPart(cut(area), cut({{}, _sprite.size}));
}

// Returns the point in which a line from the centre meets the edge of a rectangle that goes from 0, 0 to 1, 1. The angle of the line is in
// quarter turns, counterclockwise from the middle of the lower edge. So the corners are at 0.5, 1.5, 2.5 and 3.5.
static Vector2 FindPointOnEdge(float angle) {
    float side = std::floor(angle + 0.5f);
    float along = std::tan((angle - side) * std::numbers::pi_v<float> / 2) / 2;
    Vector2 points[] = {{0.5f + along, 0}, {1, 0.5f + along}, {0.5f - along, 1}, {0, 0.5f - along}};
    return points[static_cast<int>(side) & 3];
}

// Draws a sector of the sprite, as for a round timer. It begins at the middle of an edge, and `amount` is its part of a full turn. `origin`
// is the number of this edge: 0 bottom, 1 right, 2 top, 3 left. So all angles here are in quarter turns, counterclockwise from the bottom.
void SpriteShape::AddRadial(const Rect& area, float amount, int origin, bool isClockwise) {
    if (amount >= 1) {
        AddSimple(area);
        return;
    }

    float startAngle = static_cast<float>(origin), endAngle = startAngle + 4 * amount;
    if (isClockwise) {
        startAngle = origin - 4 * amount;
        endAngle = static_cast<float>(origin);
    }

    // The texture only contains the visible part of the sprite: `drawn` is its place in the sprite, `texels` its place in the texture.
    // There, y grows downwards.
    auto& drawn = _sprite.drawn;
    auto& texels = _sprite.texels;
    Vector2 scale{area.Size().x / _sprite.size.x, area.Size().y / _sprite.size.y};
    float angle = startAngle;
    while (angle < endAngle) {
        // Draw a triangle from the centre to the edge, up to the next corner.
        float nextCorner = std::floor(angle + 0.5f) + 0.5f;  // corners are at 0.5, 1.5 and so on, and clockwise at -0.5, -1.5 and so on
        float nextAngle = std::min(endAngle, nextCorner);
        // First calculate the corners in pixels of the sprite, because CutTo() cuts off what the texture doesn't contain. Then move them to
        // the screen.
        Polygon triangle;
        for (Vector2 corner : {Vector2{0.5f, 0.5f}, FindPointOnEdge(angle), FindPointOnEdge(nextAngle)}) {
            Vector2 pixel = corner * _sprite.size;
            triangle.Add({pixel, {texels.min.x + pixel.x - drawn.min.x, texels.max.y - (pixel.y - drawn.min.y)}, _colour});
        }
        triangle.CutTo(drawn);

        for (size_t i = 0; i < triangle.count; ++i)
            triangle.vertices[i].position = _place(area.min + triangle.vertices[i].position * scale);
        triangle.Draw(_list, _sprite.texture);
        angle = nextAngle;
    }
}
