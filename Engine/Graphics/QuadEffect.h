#pragma once

#include "Engine/Graphics/Texture.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

// Converts local coordinates of a flat object into world coordinates. x and y are the object's axes in the world.
struct Placement {
    Vector2 origin, x{1, 0}, y{0, 1};

    Vector2 operator()(Vector2 local) const { return origin + x * local.x + y * local.y; }
};

// How the shaders change the pixels of a quad. The floats are copied to the graphics card
// as they are, so keep their order and number in step with Shaders.cpp.
struct QuadEffect {
    // A colour matrix: each row computes one channel of the new colour from red, green, blue and alpha.
    float red[4] = {1, 0, 0, 0}, green[4] = {0, 1, 0, 0}, blue[4] = {0, 0, 1, 0};
    // Convert a place in the world into coordinates from 0 to 1 across the object.
    float across[4] = {0, 0, 0, 0}, up[4] = {0, 0, 0, 0};  // factor of x, factor of y, start; the renderer uses the last one
    float shine[4] = {-1, 0, 0, 0};                        // position from 0 to 1, width, brightness, slope
    float dissolve[4] = {-1, 0.01f, 0, 0};                 // progress from 0 to 1, width of the edge, grain, unused
    float edge[4] = {1, 1, 1, 0};                          // colour of the dissolving edge

    // The sprite that cuts out the quad by its alpha. cutPlace is the start and size of the 0 to 1 area in the sprite's texture, and
    // cutBounds is the part of that area that the sprite covers.
    float cutPlace[4] = {0, 0, 0, 0}, cutBounds[4] = {0, 0, 1, 1};
    TextureId cutout = TextureId::None;

    bool operator==(const QuadEffect&) const = default;

    void SetArea(const Placement& place, const Rect& area);

    // Each is applied on top of the earlier changes.
    void Grey(float strength);
    void Shift(float hueDegrees, float saturation, float value);
    void Fill(const Colour& colour);  // shows everything in one colour, as a silhouette
};
