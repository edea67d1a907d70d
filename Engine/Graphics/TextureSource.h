#pragma once

#include "Engine/Graphics/Texture.h"

// Where a texture's pixels come from: between Textures and the renderer, nobody else's business.
struct TextureSource {
    enum class Kind : uint8_t { Removed, Sprite, Picture, Mask, Target };

    Kind kind = Kind::Removed;
    std::string path;
    Picture picture;            // for a mask one byte a pixel
    uint32_t life = 0;          // another one when the number is used again
    int changedFrom = 0, changedTo = 0;  // rows of a mask that the graphics card doesn't have yet

    static TextureSource& Of(TextureId texture);
};

// A sprite as it lies on disk, ready for the graphics card (see PixelBlocks). One after the other is read into the same
// memory: asking for new takes longer than reading.
struct SpriteBlocks {
    int width = 0, height = 0;
    std::vector<uint8_t> blocks;
    std::string file;

    void Read(const std::string& path);  // throws when it can't be read
};
