#pragma once

#include "Engine/Graphics/QuadEffect.h"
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

    // What is added from here on is drawn with this effect; null ends it.
    void SetEffect(const QuadEffect* effect);
    // What is added from here on is moved by this much.
    void SetShift(Vector2 shift) { _shift = shift; }

    // Cuts off all that lies outside of a rectangle, which may be turned. Inside another one, both cut.
    void BeginClip(const Placement& place, const Rect& area);
    void EndClip();

    // Shows what follows only where a shape covers the screen. First the shape is drawn, unseen, then what it shows:
    // BeginMask, shape, UseMask, pictures, EndMask. Masks may lie in masks.
    void BeginMask();
    void UseMask();
    void EndMask();

    // What is drawn together: a quad or a mesh.
    enum class Role : uint8_t { Seen, OpensMask, ClosesMask };
    struct Piece {
        TextureId texture;
        uint16_t effect;    // 0: none
        uint8_t maskDepth;  // how many masks it lies in
        Role role;
        uint32_t firstVertex, vertexCount, firstIndex, indexCount;

        bool operator==(const Piece&) const = default;
    };
    const std::vector<DrawVertex>& Vertices() const { return _vertices; }
    const std::vector<uint32_t>& Indices() const { return _indices; }
    const std::vector<Piece>& Pieces() const { return _pieces; }
    const std::vector<QuadEffect>& Effects() const { return _effects; }  // the first is number 1
    Rect BoundsOf(const Piece& piece) const;

private:
    struct Clip {
        Vector2 points[4], inside[4];
    };
    struct Mask {
        size_t firstPiece, endPiece;
    };
    void Add(TextureId texture, const DrawVertex* vertices, size_t vertexCount, const uint16_t* indices, size_t indexCount);
    void AddClipped(TextureId texture, const DrawVertex* vertices, size_t count);

    std::vector<DrawVertex> _vertices;
    std::vector<uint32_t> _indices;
    std::vector<Piece> _pieces;
    std::vector<QuadEffect> _effects;

    Vector2 _shift;
    uint16_t _effect = 0;
    Role _role = Role::Seen;
    std::vector<Clip> _clips;
    std::vector<Mask> _masks;
};
