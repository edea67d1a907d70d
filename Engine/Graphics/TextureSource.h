#pragma once

#include "Engine/Graphics/Texture.h"

// Where a texture's pixels come from: between Textures and the renderer, nobody else's business.
struct TextureSource {
    enum class Kind : uint8_t { Removed, File, Picture, Mask, Target };

    Kind kind = Kind::Removed;
    std::string path;
    Picture picture;            // for a mask one byte a pixel
    uint32_t life = 0;          // another one when the number is used again
    int changedFrom = 0, changedTo = 0;  // rows of a mask that the graphics card doesn't have yet

    static TextureSource& Of(TextureId texture);
};
