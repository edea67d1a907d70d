#include "Engine/Graphics/DrawList.h"

#include "Engine/Graphics/Polygon.h"

#include <algorithm>
#include <cstring>

namespace {
constexpr size_t MaxEffects = 2000;  // each effect is a row of a texture, and all phones support textures of this height
}

// When the graphics card draws a pixel, it multiplies the background by 1 - alpha and adds the colour. So a pixel with light 1, whose alpha
// is stored as 0, leaves the background as bright as it is.
uint32_t PackColour(const Colour& colour, float alpha, float light) {
    alpha *= std::clamp(colour.a, 0.0f, 1.0f);
    auto toByte = [](float channel) { return static_cast<uint32_t>(std::clamp(channel, 0.0f, 1.0f) * 255 + 0.5f); };
    return toByte(colour.r * alpha) | toByte(colour.g * alpha) << 8 | toByte(colour.b * alpha) << 16 | toByte(alpha * (1 - light)) << 24;
}

void DrawList::Clear() {
    _vertices.clear();
    _indices.clear();
    _pieces.clear();
    _effects.clear();
    _clips.clear();
    _masks.clear();
    _shift = {};
    _effect = 0;
    _role = Role::Visible;
}

bool DrawList::operator==(const DrawList& other) const {
    if (_vertices.size() != other._vertices.size() || _pieces != other._pieces || _indices != other._indices || _effects != other._effects)
        return false;
    if (_vertices.empty())
        return true;
    return std::memcmp(_vertices.data(), other._vertices.data(), _vertices.size() * sizeof(DrawVertex)) == 0;
}

void DrawList::AddQuad(TextureId texture, const DrawVertex (&corners)[4]) {
    static constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
    AddTriangles(texture, corners, 4, indices, 6);
}

void DrawList::AddQuad(const Placement& place, const Rect& area, uint32_t colour) { AddQuad(place, area, TextureId::None, {}, colour); }

void DrawList::AddQuad(const Placement& place, const Rect& area, TextureId texture, const Rect& texels, uint32_t colour) {
    AddQuad(texture, {{place(area.min), {texels.min.x, texels.max.y}, colour},
                      {place({area.min.x, area.max.y}), texels.min, colour},
                      {place(area.max), {texels.max.x, texels.min.y}, colour},
                      {place({area.max.x, area.min.y}), texels.max, colour}});
}

// Adds triangles, moved by _shift. Between BeginClip() and EndClip(), cuts off what is outside of the clip.
void DrawList::AddTriangles(TextureId texture, const DrawVertex* vertices, size_t vertexCount, const uint16_t* indices, size_t indexCount) {
    if (_clips.empty()) {
        AddPiece(texture, vertices, vertexCount, indices, indexCount);
        if (_shift != Vector2())
            for (size_t i = _vertices.size() - vertexCount; i < _vertices.size(); ++i)
                _vertices[i].position += _shift;
        return;
    }

    // AddClippedPolygon() also moves the vertices by _shift.
    bool isQuad = vertexCount == 4 && indexCount == 6;
    if (isQuad) {
        AddClippedPolygon(texture, vertices, 4);  // cheaper than two triangles
        return;
    }
    for (size_t i = 0; i + 2 < indexCount; i += 3) {
        DrawVertex corners[] = {vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]};
        AddClippedPolygon(texture, corners, 3);
    }
}

// Moves a convex polygon by _shift, cuts off what is outside of the clips, and adds the rest, if there is any.
void DrawList::AddClippedPolygon(TextureId texture, const DrawVertex* vertices, size_t count) {
    Polygon polygon;
    for (size_t i = 0; i < count; ++i)
        polygon.Add({vertices[i].position + _shift, vertices[i].texel, vertices[i].colour});

    for (auto& clip : _clips)
        for (int side = 0; side < 4 && polygon.count >= 3; ++side)  // a clip is a rectangle
            polygon.Cut(clip.points[side], clip.inside[side]);
    if (polygon.count < 3)
        return;

    uint16_t indices[3 * Polygon::MaxVertices];
    size_t indexCount = polygon.WriteFan(indices);
    AddPiece(texture, polygon.vertices, polygon.count, indices, indexCount);
}

// Stores triangles as they are, together with the current effect and masks.
void DrawList::AddPiece(TextureId texture, const DrawVertex* vertices, size_t vertexCount, const uint16_t* indices, size_t indexCount) {
    auto firstVertex = static_cast<uint32_t>(_vertices.size());
    size_t depth = _masks.size();
    if (_role == Role::OpensMask)  // the shape of a mask doesn't lie in the mask itself
        --depth;

    _pieces.push_back({.texture = texture,
                       .effect = _effect,
                       .maskDepth = static_cast<uint8_t>(depth),
                       .role = _role,
                       .firstVertex = firstVertex,
                       .vertexCount = static_cast<uint32_t>(vertexCount),
                       .firstIndex = static_cast<uint32_t>(_indices.size()),
                       .indexCount = static_cast<uint32_t>(indexCount)});

    _vertices.insert(_vertices.end(), vertices, vertices + vertexCount);
    for (size_t i = 0; i < indexCount; ++i)
        _indices.push_back(firstVertex + indices[i]);
}

// Sets the effect for all pieces that are added from now on. Consecutive pieces with the same effect share one entry.
void DrawList::SetEffect(const QuadEffect* effect) {
    _effect = 0;
    if (!effect)
        return;

    bool isNewEffect = _effects.empty() || _effects.back() != *effect;
    if (isNewEffect) {
        if (_effects.size() == MaxEffects)
            return;  // draw the next pieces without their effect
        _effects.push_back(*effect);
    }
    _effect = static_cast<uint16_t>(_effects.size());  // counted from 1, because 0 means no effect
}

// Stores each side of the rectangle as a point and a vector that is perpendicular to the side and points into the rectangle.
void DrawList::BeginClip(const Placement& place, const Rect& area) {
    Vector2 corners[] = {place(area.min), place({area.min.x, area.max.y}), place(area.max), place({area.max.x, area.min.y})};
    Vector2 centre = place(area.Centre());
    bool isEmpty = area.min.x >= area.max.x || area.min.y >= area.max.y;

    Clip clip;
    for (int side = 0; side < 4; ++side) {
        Vector2 edge = corners[(side + 1) % 4] - corners[side];
        Vector2 perpendicular{-edge.y, edge.x};
        Vector2 toCentre = centre - corners[side];
        // It depends on whether the rectangle is mirrored on which side of the edge this vector points.
        bool pointsOutside = perpendicular.x * toCentre.x + perpendicular.y * toCentre.y < 0;
        clip.points[side] = corners[side];
        clip.inside[side] = pointsOutside ? -perpendicular : perpendicular;
        isEmpty = isEmpty || edge == Vector2();
    }

    if (isEmpty) {  // use two sides that face away from each other, which clip everything
        clip.points[0] = {1, 0};
        clip.points[1] = {-1, 0};
        clip.inside[0] = {1, 0};
        clip.inside[1] = {-1, 0};
    }
    _clips.push_back(clip);
}

void DrawList::EndClip() {
    if (!_clips.empty())
        _clips.pop_back();
}

void DrawList::BeginMask() {
    _masks.push_back({_pieces.size(), 0});
    _role = Role::OpensMask;
}

// The shape of the mask is complete: it consists of all pieces since BeginMask(). From now on, pieces are only visible inside this shape.
void DrawList::UseMask() {
    auto& mask = _masks.back();
    mask.endPiece = _pieces.size();
    _role = Role::Visible;

    Rect maskBounds{{1, 1}, {0, 0}};  // if the mask has no shape, clips everything
    for (size_t i = mask.firstPiece; i < mask.endPiece; ++i) {
        auto pieceBounds = BoundsOf(_pieces[i]);
        bool isFirst = i == mask.firstPiece;
        if (isFirst) {
            maskBounds = pieceBounds;
        } else {
            maskBounds.min = {std::min(maskBounds.min.x, pieceBounds.min.x), std::min(maskBounds.min.y, pieceBounds.min.y)};
            maskBounds.max = {std::max(maskBounds.max.x, pieceBounds.max.x), std::max(maskBounds.max.y, pieceBounds.max.y)};
        }
    }

    // Clip to the rectangle around the mask. Pieces outside are invisible anyway, but would prevent others from being drawn together.
    BeginClip(/*place=*/{}, maskBounds);  // maskBounds already has world coordinates, so there is nothing to convert
}

void DrawList::EndMask() {
    if (_masks.empty())
        return;

    EndClip();
    auto mask = _masks.back();
    _masks.pop_back();

    // Add the shape a second time, to remove it from the stencil buffer, which counts for each pixel how many masks cover it.
    for (size_t i = mask.firstPiece; i < mask.endPiece; ++i) {
        auto piece = _pieces[i];
        piece.role = Role::ClosesMask;
        _pieces.push_back(piece);
    }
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
