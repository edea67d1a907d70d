#pragma once

#include "Engine/Graphics/Texture.h"

class KawaseBlur {
public:
    // Blurs a render target in place. The passes run on smaller copies, which is faster.
    static void BlurTexture(TextureId source, float downscaleFactor);
};
