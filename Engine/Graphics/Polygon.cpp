#include "Engine/Graphics/Polygon.h"

namespace {
uint32_t Mix(uint32_t a, uint32_t b, float part) {
    if (a == b)
        return a;
    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        float from = static_cast<float>(a >> shift & 0xFF), to = static_cast<float>(b >> shift & 0xFF);
        mixed |= static_cast<uint32_t>(from + (to - from) * part + 0.5f) << shift;
    }
    return mixed;
}
}  // namespace

void Polygon::Cut(Vector2 point, Vector2 inside) {
    auto depth = [&](const DrawVertex& vertex) {
        auto from = vertex.position - point;
        return from.x * inside.x + from.y * inside.y;
    };
    Polygon left;
    for (size_t i = 0; i < count; ++i) {
        auto &a = vertices[i], &b = vertices[(i + 1) % count];
        float depthA = depth(a), depthB = depth(b);
        if (depthA >= 0)
            left.Add(a);
        if ((depthA < 0) != (depthB < 0)) {
            float part = depthA / (depthA - depthB);
            left.Add({a.position + (b.position - a.position) * part, a.texel + (b.texel - a.texel) * part, Mix(a.colour, b.colour, part)});
        }
    }
    *this = left;
}

void Polygon::CutTo(const Rect& rect) {
    Cut(rect.min, {1, 0});
    Cut(rect.min, {0, 1});
    Cut(rect.max, {-1, 0});
    Cut(rect.max, {0, -1});
}

size_t Polygon::WriteFan(uint16_t (&indices)[3 * Most]) const {
    size_t used = 0;
    for (uint16_t i = 2; i < count; ++i)
        for (uint16_t index : {static_cast<uint16_t>(0), static_cast<uint16_t>(i - 1), i})
            indices[used++] = index;
    return used;
}

void Polygon::Draw(DrawList& list, TextureId texture) const {
    uint16_t indices[3 * Most];
    if (size_t used = WriteFan(indices))
        list.AddTriangles(texture, vertices, count, indices, used);
}
