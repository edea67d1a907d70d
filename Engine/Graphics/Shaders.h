#pragma once

#include <cstdint>
#include <vector>

// The programs that run on the graphics card. Plain is enough for most quads. The others take longer for each pixel.
struct Shader {
    enum Kind { Plain, Mask, Effects, Dissolve, Cutout, Blur, Count };

    unsigned program = 0;
    int view = -1, texelSize = -1, spread = -1, tint = -1;

    void Make(Kind kind);
};

// The texture units of the graphics card, and the textures that stay bound to them.
enum TextureUnit { PageUnit, EffectUnit, GrainUnit, CutoutUnit };

// A picture of woven threads for the dissolve effect, one byte a pixel. Where this texture is dark, a dissolving picture disappears first.
constexpr int GrainSize = 256;
std::vector<uint8_t> MakeGrain();
