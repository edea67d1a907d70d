#pragma once

#include "Engine/Graphics/Texture.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

// A colour as the graphics card adds it: multiplied by its alpha. `light` from 0 to 1 lets it shine through: at 1 it is
// added to what lies below instead of covering it.
uint32_t PackColour(const Colour& colour, float alpha = 1, float light = 0);

struct DrawVertex {
    Vector2 position;  // in the world
    Vector2 texel;     // in pixels of the texture, from its upper left corner
    uint32_t colour = 0xFFFFFFFF;
};

// Where something flat lies in the world: moves, turns, scales and narrows.
struct Placement {
    Vector2 origin, x{1, 0}, y{0, 1};

    Vector2 operator()(Vector2 local) const { return origin + x * local.x + y * local.y; }
};

// The finished quads of one frame, in drawing order, later ones over earlier ones. Everything that can be seen ends up
// here; two equal lists are the same picture.
class DrawList {
public:
    void Clear();
    bool operator==(const DrawList& other) const;

    // Corners: lower left, upper left, upper right, lower right.
    void AddQuad(TextureId texture, const DrawVertex (&corners)[4]);
    void AddQuad(const Placement& place, const Rect& area, uint32_t colour);
    void AddQuad(const Placement& place, const Rect& area, TextureId texture, const Rect& texels, uint32_t colour);
    void AddTriangles(TextureId texture, const DrawVertex* vertices, size_t vertexCount, const uint16_t* indices, size_t indexCount);

    // What is drawn together: a quad or a mesh.
    struct Piece {
        TextureId texture;
        uint32_t firstVertex, vertexCount, firstIndex, indexCount;

        bool operator==(const Piece&) const = default;
    };
    const std::vector<DrawVertex>& Vertices() const { return _vertices; }
    const std::vector<uint32_t>& Indices() const { return _indices; }
    const std::vector<Piece>& Pieces() const { return _pieces; }
    Rect BoundsOf(const Piece& piece) const;

private:
    std::vector<DrawVertex> _vertices;
    std::vector<uint32_t> _indices;
    std::vector<Piece> _pieces;
};
