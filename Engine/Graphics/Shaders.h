#pragma once

#include <cstdint>
#include <vector>

// The programs that run on the graphics card. Most quads need only the plain one; the others cost more for each pixel.
struct Shader {
    enum Kind { Plain, Mask, Effects, Dissolve, Cutout, Blur, Count };

    unsigned program = 0;
    int view = -1, texelSize = -1, spread = -1, tint = -1;

    void Make(Kind kind);
};

// A picture of woven threads, even from 0 to 1: in its order a dissolving picture goes.
constexpr int GrainSize = 256;
std::vector<uint8_t> MakeGrain();
