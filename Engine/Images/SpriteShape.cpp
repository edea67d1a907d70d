#include "Engine/Images/SpriteShape.h"

#include "Engine/Graphics/Polygon.h"

#include <algorithm>
#include <cmath>
#include <numbers>

void SpriteShape::AddPart(const Rect& area, const Rect& part) {
    auto& drawn = _sprite.drawn;
    Rect seen{{std::max(part.min.x, drawn.min.x), std::max(part.min.y, drawn.min.y)},
              {std::min(part.max.x, drawn.max.x), std::min(part.max.y, drawn.max.y)}};
    if (seen.min.x >= seen.max.x || seen.min.y >= seen.max.y)
        return;
    Vector2 size = part.Size();
    Vector2 scale{area.Size().x / size.x, area.Size().y / size.y};
    Rect place{area.min + (seen.min - part.min) * scale, area.min + (seen.max - part.min) * scale};
    auto& texels = _sprite.texels;
    _list.AddQuad(_place, place, _sprite.texture,
                  {{texels.min.x + seen.min.x - drawn.min.x, texels.max.y - (seen.max.y - drawn.min.y)},
                   {texels.min.x + seen.max.x - drawn.min.x, texels.max.y - (seen.min.y - drawn.min.y)}},
                  _colour);
}

void SpriteShape::AddSliced(const Rect& area, float scale) {
    Vector2 size = _sprite.size, room = area.Size();
    float left = _sprite.left, right = _sprite.right, top = _sprite.top, bottom = _sprite.bottom;
    // Make the borders smaller if they don't fit into the rectangle.
    float width = std::min(scale, left + right > 0 ? room.x / (left + right) : scale);
    float height = std::min(scale, top + bottom > 0 ? room.y / (top + bottom) : scale);
    float fromX[] = {0, left, size.x - right, size.x}, fromY[] = {0, bottom, size.y - top, size.y};
    float toX[] = {area.min.x, area.min.x + left * width, area.max.x - right * width, area.max.x};
    float toY[] = {area.min.y, area.min.y + bottom * height, area.max.y - top * height, area.max.y};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x)
            if (fromX[x] < fromX[x + 1] && fromY[y] < fromY[y + 1] && toX[x] < toX[x + 1] && toY[y] < toY[y + 1])
                AddPart({{toX[x], toY[y]}, {toX[x + 1], toY[y + 1]}}, {{fromX[x], fromY[y]}, {fromX[x + 1], fromY[y + 1]}});
}

namespace {
// Divides one axis of a tiled picture: a border, the repeated middle, and the other border. The middle is repeated a whole number of
// times, stretched or compressed a little to fit.
struct Chain {
    Chain(float size, float start, float end, float from, float to, float scale)
        : parts{0, start, size - end, size},
          places{from, from + start * scale, to - end * scale, to},
          links((size - start - end) * scale < 1 ? 0
                                                 : std::max(1.0f, std::round((places[2] - places[1]) / ((size - start - end) * scale)))) {}

    bool Fits() const { return links > 0 && places[1] < places[2]; }
    // Calls `call` for each part, with its start and end in the picture and its start and end in the area.
    template <class Call>
    void ForEach(Call call) const {
        call(parts[0], parts[1], places[0], places[1]);
        float length = (places[2] - places[1]) / links;
        for (float i = 0; i < links; ++i)
            call(parts[1], parts[2], places[1] + i * length, places[1] + (i + 1) * length);
        call(parts[2], parts[3], places[2], places[3]);
    }

    float parts[4], places[4], links;
};
}  // namespace

void SpriteShape::AddRepeated(const Rect& area, float scale) {
    Chain columns(_sprite.size.x, _sprite.left, _sprite.right, area.min.x, area.max.x, scale);
    Chain rows(_sprite.size.y, _sprite.bottom, _sprite.top, area.min.y, area.max.y, scale);
    if (!columns.Fits() || !rows.Fits())
        return AddSliced(area, scale);
    rows.ForEach([&](float bottom, float top, float low, float high) {
        columns.ForEach([&](float left, float right, float from, float to) {
            if (left < right && bottom < top)
                AddPart({{from, low}, {to, high}}, {{left, bottom}, {right, top}});
        });
    });
}

void SpriteShape::AddTiled(const Rect& area, float scale) {
    if (_sprite.left + _sprite.right > 0)
        return AddRepeated(area, scale);
    Vector2 tile = _sprite.size * scale;
    if (tile.x < 1 || tile.y < 1)
        return;
    for (float y = area.min.y; y < area.max.y; y += tile.y)
        for (float x = area.min.x; x < area.max.x; x += tile.x) {
            Vector2 size{std::min(tile.x, area.max.x - x), std::min(tile.y, area.max.y - y)};
            AddPart({{x, y}, Vector2{x, y} + size}, {{}, size / scale});
        }
}

void SpriteShape::AddFilled(const Rect& area, bool isVertical, bool fromEnd, float amount) {
    Rect place = area, part{{}, _sprite.size};
    auto cut = [&](Rect& rect) {
        float Vector2::*axis = isVertical ? &Vector2::y : &Vector2::x;
        float size = rect.Size().*axis * amount;
        if (fromEnd)
            rect.min.*axis = rect.max.*axis - size;
        else
            rect.max.*axis = rect.min.*axis + size;
    };
    cut(place);
    cut(part);
    AddPart(place, part);
}

void SpriteShape::AddRadial(const Rect& area, float amount, int origin, bool isClockwise) {
    if (amount >= 1)
        return AddSimple(area);
    // Angles are in quarter turns, counterclockwise from the middle of the lower edge. This
    // returns the point of the rectangle's edge in that direction, from 0, 0 to 1, 1.
    auto onEdge = [](float angle) {
        float side = std::floor(angle + 0.5f);
        float along = std::tan((angle - side) * std::numbers::pi_v<float> / 2) / 2;
        Vector2 points[] = {{0.5f + along, 0}, {1, 0.5f + along}, {0.5f - along, 1}, {0, 0.5f - along}};
        return points[static_cast<int>(side) & 3];
    };
    float from = static_cast<float>(origin), to = from + 4 * amount;
    if (isClockwise)
        from = origin - 4 * amount, to = static_cast<float>(origin);

    auto& drawn = _sprite.drawn;
    auto& texels = _sprite.texels;
    Vector2 scale{area.Size().x / _sprite.size.x, area.Size().y / _sprite.size.y};
    while (from < to) {
        // Draw a triangle up to the next corner of the rectangle.
        float next = std::min(to, std::floor(from + 0.5f) + 0.5f);
        Polygon shape;
        for (Vector2 corner : {Vector2{0.5f, 0.5f}, onEdge(from), onEdge(next)}) {
            Vector2 at = corner * _sprite.size;
            shape.Add({at, {texels.min.x + at.x - drawn.min.x, texels.max.y - (at.y - drawn.min.y)}, _colour});
        }
        shape.CutTo(drawn);
        for (size_t i = 0; i < shape.count; ++i)
            shape.vertices[i].position = _place(area.min + shape.vertices[i].position * scale);
        shape.Draw(_list, _sprite.texture);
        from = next;
    }
}
