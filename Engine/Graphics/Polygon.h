#pragma once

#include "Engine/Graphics/DrawList.h"

// A convex shape that can be cut. Texture and colour follow the cuts.
struct Polygon {
    static constexpr size_t Most = 16;

    DrawVertex vertices[Most];
    size_t count = 0;

    void Add(const DrawVertex& vertex) {
        if (count < Most)
            vertices[count++] = vertex;
    }
    // Cuts off all that lies behind the line through `point`; `inside` points away from it.
    void Cut(Vector2 point, Vector2 inside);
    void CutTo(const Rect& rect);
    // As triangles around the first corner. Returns how many numbers were written.
    size_t WriteFan(uint16_t (&indices)[3 * Most]) const;
    void Draw(DrawList& list, TextureId texture) const;
};
