#pragma once

#include "Engine/Graphics/Texture.h"

class KawaseBlur {
public:
    // Blurs a target in place, by way of smaller copies.
    static void BlurTexture(TextureId source, float downscaleFactor);
};
