#pragma once

#include "Utility/Vector.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The number of a texture. None means a plain colour.
enum class TextureId : uint16_t { None = 0 };

// RGBA pixels in memory, with premultiplied alpha and the top row first.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    // Decodes a PNG or JPEG file, for example a downloaded one. Throws for all other files. Also throws if a side is longer than
    // longestSide, before the pixels are unpacked.
    static Picture Decode(std::string_view file, int longestSide = 1024);
    void Save(const std::string& path) const;      // as PNG
};

// Manages all textures by number. Doesn't use the graphics card, so that layout and tests also work without a window. The renderer
// uploads a texture when it is first drawn.
class Textures {
public:
    static TextureId AddSprite(std::string path);  // a file made by Tools/Art
    static TextureId AddPicture(Picture picture);
    // Adds a texture that only contains the alpha of its pixels, one byte each. ChangeMask() changes them at any time.
    static TextureId AddMask(int width, int height);
    static void ChangeMask(TextureId texture, int x, int y, int width, int height, const uint8_t* pixels);
    // Adds a render target: a texture that the renderer can draw into.
    static TextureId AddRenderTarget(int width, int height);
    static TextureId AddRenderTarget(Vector2 size);  // at least 1 × 1 pixel
    static void Remove(TextureId texture);
    static Vector2 SizeOf(TextureId texture);  // 0, 0 for a sprite that hasn't been drawn yet
    // Returns how many textures have ever been added. A new texture may get the number of a removed one. So two equal draw lists only
    // show the same picture if this count hasn't changed in between.
    static uint32_t CountAdded();
};
