#include "Engine/Graphics/Polygon.h"

namespace {
// Mixes two packed colours. Returns the first colour if `part` is 0, and the second one if it is 1.
uint32_t MixColours(uint32_t first, uint32_t second, float part) {
    if (first == second)
        return first;

    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        float from = static_cast<float>(first >> shift & 0xFF);
        float to = static_cast<float>(second >> shift & 0xFF);
        mixed |= static_cast<uint32_t>(from + (to - from) * part + 0.5f) << shift;
    }
    return mixed;
}
}  // namespace

// Cuts the polygon along a line, and keeps the part on the side that `inside` points to. Where the line crosses an edge, adds a vertex with
// a mixed colour and texture position.
void Polygon::Cut(Vector2 point, Vector2 inside) {
    // Negative for a vertex that is cut off.
    auto distanceFromLine = [&](const DrawVertex& vertex) {
        auto offset = vertex.position - point;
        return offset.x * inside.x + offset.y * inside.y;
    };

    Polygon remaining;
    for (size_t i = 0; i < count; ++i) {
        auto& start = vertices[i];
        auto& end = vertices[(i + 1) % count];
        float startDistance = distanceFromLine(start), endDistance = distanceFromLine(end);
        if (startDistance >= 0)
            remaining.Add(start);

        bool isEdgeCut = (startDistance < 0) != (endDistance < 0);
        if (isEdgeCut) {
            float part = startDistance / (startDistance - endDistance);
            remaining.Add({start.position + (end.position - start.position) * part, start.texel + (end.texel - start.texel) * part,
                           MixColours(start.colour, end.colour, part)});
        }
    }
    *this = remaining;
}

void Polygon::CutTo(const Rect& rect) {
    Cut(rect.min, {1, 0});
    Cut(rect.min, {0, 1});
    Cut(rect.max, {-1, 0});
    Cut(rect.max, {0, -1});
}

size_t Polygon::WriteFan(uint16_t (&indices)[3 * MaxVertices]) const {
    size_t indexCount = 0;
    for (uint16_t i = 2; i < count; ++i) {
        indices[indexCount++] = 0;
        indices[indexCount++] = static_cast<uint16_t>(i - 1);
        indices[indexCount++] = i;
    }
    return indexCount;
}

void Polygon::Draw(DrawList& list, TextureId texture) const {
    uint16_t indices[3 * MaxVertices];
    size_t indexCount = WriteFan(indices);
    if (indexCount > 0)
        list.AddTriangles(texture, vertices, count, indices, indexCount);
}
