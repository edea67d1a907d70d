#pragma once

#include "Engine/Graphics/QuadEffect.h"
#include "Engine/Graphics/Texture.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

// Packs a colour into 8 bits per channel, with premultiplied alpha. The higher `light` is, from 0 to 1, the more the colour brightens the
// background instead of covering it. At 1 the colour is only added to the background.
uint32_t PackColour(const Colour& colour, float alpha = 1, float light = 0);

struct DrawVertex {
    Vector2 position;  // in world coordinates
    Vector2 texel;     // in pixels of the texture, from its upper left corner
    uint32_t colour = 0xFFFFFFFF;
};

// Everything that is drawn in one frame, as triangles in drawing order: later triangles cover earlier ones. Each Graphic adds its
// triangles, and the Renderer draws the list. Two equal lists show the same picture, unless a texture was added in between (see
// Textures::CountAdded).
class DrawList {
public:
    void Clear();
    bool operator==(const DrawList& other) const;

    // Corners: lower left, upper left, upper right, lower right.
    void AddQuad(TextureId texture, const DrawVertex (&corners)[4]);
    void AddQuad(const Placement& place, const Rect& area, uint32_t colour);
    void AddQuad(const Placement& place, const Rect& area, TextureId texture, const Rect& texels, uint32_t colour);
    void AddTriangles(TextureId texture, const DrawVertex* vertices, size_t vertexCount, const uint16_t* indices, size_t indexCount);

    // Sets the effect for everything that is added from now on. Null means none.
    void SetEffect(const QuadEffect* effect);
    // Moves everything that is added from now on.
    void SetShift(Vector2 shift) { _shift = shift; }

    // Clips everything that is added until EndClip() to a rectangle, which may be rotated. Clips can be nested.
    void BeginClip(const Placement& place, const Rect& area);
    void EndClip();

    // Shows pictures only inside a shape. Call BeginMask(), add the shape (it stays invisible),
    // call UseMask(), add the pictures and call EndMask(). Masks can be nested.
    void BeginMask();
    void UseMask();
    void EndMask();

    // A piece is a quad or a mesh that was added in one call.
    enum class Role : uint8_t { Visible, OpensMask, ClosesMask };
    struct Piece {
        TextureId texture;
        uint16_t effect;    // the number of its effect, counted from 1; 0: none
        uint8_t maskDepth;  // how many masks it lies in
        Role role;
        uint32_t firstVertex, vertexCount, firstIndex, indexCount;

        bool operator==(const Piece&) const = default;
    };
    const std::vector<DrawVertex>& Vertices() const { return _vertices; }
    const std::vector<uint32_t>& Indices() const { return _indices; }
    const std::vector<Piece>& Pieces() const { return _pieces; }
    const std::vector<QuadEffect>& Effects() const { return _effects; }  // Piece::effect is 1 for the first of them
    Rect BoundsOf(const Piece& piece) const;

private:
    struct Clip {
        Vector2 points[4], inside[4];
    };
    struct Mask {
        size_t firstPiece, endPiece;
    };
    void AddPiece(TextureId texture, const DrawVertex* vertices, size_t vertexCount, const uint16_t* indices, size_t indexCount);
    void AddClippedPolygon(TextureId texture, const DrawVertex* vertices, size_t count);

    std::vector<DrawVertex> _vertices;
    std::vector<uint32_t> _indices;
    std::vector<Piece> _pieces;
    std::vector<QuadEffect> _effects;

    Vector2 _shift;
    uint16_t _effect = 0;
    Role _role = Role::Visible;
    std::vector<Clip> _clips;
    std::vector<Mask> _masks;
};
