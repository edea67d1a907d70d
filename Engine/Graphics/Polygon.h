#pragma once

#include "Engine/Graphics/DrawList.h"

// A convex polygon with texture coordinates and colours, which are interpolated where it is cut.
struct Polygon {
    static constexpr size_t MaxVertices = 16;

    DrawVertex vertices[MaxVertices];
    size_t count = 0;

    void Add(const DrawVertex& vertex) {
        if (count < MaxVertices)
            vertices[count++] = vertex;
    }
    // Removes everything on one side of the line through `point`. `inside` is
    // perpendicular to the line and points to the side that stays.
    void Cut(Vector2 point, Vector2 inside);
    void CutTo(const Rect& rect);
    // Writes the indices of a triangle fan around the first corner, and returns their number.
    size_t WriteFan(uint16_t (&indices)[3 * MaxVertices]) const;
    void Draw(DrawList& list, TextureId texture) const;
};
