#pragma once

#include "Engine/Graphics/Texture.h"

// Where the pixels of a texture come from. Used only by Textures and the renderer.
struct TextureSource {
    enum class Kind : uint8_t { Removed, Sprite, Picture, Mask, Target };

    Kind kind = Kind::Removed;
    std::string path;
    Picture picture;                     // a mask has one byte a pixel
    uint32_t generation = 0;             // changes when the number is reused for another texture
    int changedFrom = 0, changedTo = 0;  // rows of a mask that have not been uploaded yet

    static TextureSource& Of(TextureId texture);
};

// Reads a sprite file, whose pixels are already in the format of the graphics card (see PixelBlocks). Reuse the same object for several
// sprites, because allocating new memory takes longer than reading.
struct SpriteBlocks {
    int width = 0, height = 0;
    std::vector<uint8_t> blocks;
    std::string file;

    void Read(const std::string& path);  // throws if it can't be read
};
