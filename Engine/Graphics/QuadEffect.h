#pragma once

#include "Engine/Graphics/Texture.h"
#include "Utility/Colour.h"
#include "Utility/Vector.h"

// Converts local coordinates of a flat object into world coordinates. x and y are the object's axes in the world.
struct Placement {
    Vector2 origin, x{1, 0}, y{0, 1};

    Vector2 operator()(Vector2 local) const { return origin + x * local.x + y * local.y; }
};

// How the shaders change the pixels of a quad. The floats are copied to the graphics card as they are, so their order and number must
// match Shaders.cpp.
struct QuadEffect {
    // A colour matrix: each row computes one channel of the new colour from red, green, blue and alpha.
    float red[4] = {1, 0, 0, 0}, green[4] = {0, 1, 0, 0}, blue[4] = {0, 0, 1, 0};
    // `across` and `up` convert a world position into coordinates from 0 to 1 on the object.
    float across[4] = {0, 0, 0, 0}, up[4] = {0, 0, 0, 0};  // factor of x, factor of y, start, and a value that the renderer sets
    float shine[4] = {-1, 0, 0, 0};                        // position from 0 to 1, width, brightness, slope
    float dissolve[4] = {-1, 0.01f, 0, 0};                 // progress from 0 to 1, width of the edge, grain, unused
    float edge[4] = {1, 1, 1, 0};                          // colour of the dissolving edge

    // The quad is multiplied by the alpha of the sprite `cutout`. cutPlace says where the object's area, from 0 to 1, lies in the
    // sprite's texture: start and size. cutBounds is the part of this area that the sprite covers.
    float cutPlace[4] = {0, 0, 0, 0}, cutBounds[4] = {0, 0, 1, 1};
    TextureId cutout = TextureId::None;

    bool operator==(const QuadEffect&) const = default;

    void SetArea(const Placement& place, const Rect& area);

    // Each call changes the colours that result from the earlier calls.
    void Desaturate(float strength);
    void AdjustHsv(float hueDegrees, float saturation, float value);
    void SetSingleColour(const Colour& colour);  // shows everything in one colour, as a silhouette
};
