#include "Engine/Graphics/DrawList.h"

#include <algorithm>
#include <cstring>

uint32_t PackColour(const Colour& colour, float alpha, float light) {
    alpha *= std::clamp(colour.a, 0.0f, 1.0f);
    auto pack = [](float part) { return static_cast<uint32_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    return pack(colour.r * alpha) | pack(colour.g * alpha) << 8 | pack(colour.b * alpha) << 16 | pack(alpha * (1 - light)) << 24;
}

void DrawList::Clear() {
    _vertices.clear();
    _indices.clear();
    _pieces.clear();
}

bool DrawList::operator==(const DrawList& other) const {
    return _vertices.size() == other._vertices.size() && _pieces == other._pieces && _indices == other._indices &&
           std::memcmp(static_cast<const void*>(_vertices.data()), other._vertices.data(), _vertices.size() * sizeof(DrawVertex)) == 0;
}

void DrawList::AddQuad(TextureId texture, const DrawVertex (&corners)[4]) {
    static constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    AddTriangles(texture, corners, 4, indices, 6);
}

void DrawList::AddQuad(const Placement& place, const Rect& area, uint32_t colour) {
    AddQuad(place, area, TextureId::None, {}, colour);
}

void DrawList::AddQuad(const Placement& place, const Rect& area, TextureId texture, const Rect& texels, uint32_t colour) {
    AddQuad(texture, {{place(area.min), {texels.min.x, texels.max.y}, colour},
                      {place({area.min.x, area.max.y}), texels.min, colour},
                      {place(area.max), {texels.max.x, texels.min.y}, colour},
                      {place({area.max.x, area.min.y}), texels.max, colour}});
}

void DrawList::AddTriangles(TextureId texture, const DrawVertex* vertices, size_t vertexCount, const uint16_t* indices,
                            size_t indexCount) {
    auto firstVertex = static_cast<uint32_t>(_vertices.size());
    _pieces.push_back({texture, firstVertex, static_cast<uint32_t>(vertexCount), static_cast<uint32_t>(_indices.size()),
                       static_cast<uint32_t>(indexCount)});
    _vertices.insert(_vertices.end(), vertices, vertices + vertexCount);
    for (size_t i = 0; i < indexCount; ++i)
        _indices.push_back(firstVertex + indices[i]);
}

Rect DrawList::BoundsOf(const Piece& piece) const {
    Rect bounds{{1e9f, 1e9f}, {-1e9f, -1e9f}};
    for (uint32_t i = 0; i < piece.vertexCount; ++i) {
        auto point = _vertices[piece.firstVertex + i].position;
        bounds.min = {std::min(bounds.min.x, point.x), std::min(bounds.min.y, point.y)};
        bounds.max = {std::max(bounds.max.x, point.x), std::max(bounds.max.y, point.y)};
    }
    return bounds;
}
