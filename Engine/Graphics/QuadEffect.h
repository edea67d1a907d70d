#pragma once

#include "Engine/Graphics/Texture.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

// Where something flat lies in the world: moves, turns, scales and narrows.
struct Placement {
    Vector2 origin, x{1, 0}, y{0, 1};

    Vector2 operator()(Vector2 local) const { return origin + x * local.x + y * local.y; }
};

// What is done to the pixels of a quad, beyond its colour. The rows lie on the graphics card as they are here.
struct QuadEffect {
    // Each part of the new colour out of red, green, blue and how much is there at all.
    float red[4] = {1, 0, 0, 0}, green[4] = {0, 1, 0, 0}, blue[4] = {0, 0, 1, 0};
    // From the world to a square from 0 to 1 that covers what is drawn.
    float across[4] = {0, 0, 0, 0}, up[4] = {0, 0, 0, 0};  // x, y, start; the last is the renderer's
    float shine[4] = {-1, 0, 0, 0};                        // place from 0 to 1, width, strength, slope
    float dissolve[4] = {-1, 0.01f, 0, 0};                 // how far from 0 to 1, width of the edge, grain, unused
    float edge[4] = {1, 1, 1, 0};                          // colour of the dissolving edge

    // The sprite through whose alpha it is seen: where that square begins and how far it reaches in its texture, and which
    // part of the square the sprite covers.
    float cutPlace[4] = {0, 0, 0, 0}, cutBounds[4] = {0, 0, 1, 1};
    TextureId cutout = TextureId::None;

    bool operator==(const QuadEffect&) const = default;

    void SetArea(const Placement& place, const Rect& area);

    // Each is laid over what was there before.
    void Grey(float strength);
    void Shift(float hueDegrees, float saturation, float value);
    void Fill(const Colour& colour);  // everything in one colour: a silhouette
};
