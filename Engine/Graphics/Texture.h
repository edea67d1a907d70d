#pragma once

#include "Utility/Vector.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What a quad is drawn with. None: plain colour.
enum class TextureId : uint16_t { None = 0 };

// Pixels in memory: red, green, blue, alpha, multiplied by their alpha; the upper row first.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    // A PNG or JPEG file that came from elsewhere. Throws for anything else, and for one with longer sides before its
    // pixels are unpacked.
    static Picture Decode(std::string_view file, int longestSide = 1024);
    void Save(const std::string& path) const;      // as PNG
};

// All textures by number. Nothing here touches the graphics card, so texts are laid out and sprites found without a
// window too: the renderer fetches a texture's pixels when it is first drawn.
class Textures {
public:
    static TextureId AddSprite(std::string path);  // a file made by Tools/Art
    static TextureId AddPicture(Picture picture);
    // Pixels that only say how much of a quad's colour shows. They may change at any time.
    static TextureId AddMask(int width, int height);
    static void ChangeMask(TextureId texture, int x, int y, int width, int height, const uint8_t* pixels);
    // A picture that the renderer draws into.
    static TextureId AddTarget(int width, int height);
    static TextureId AddTarget(Vector2 size);  // a pixel at least
    static void Remove(TextureId texture);
    static Vector2 SizeOf(TextureId texture);  // of a sprite only once it has been drawn
    // How many there have been. A new one may take the number of one that was removed, and equal lists then show another
    // picture.
    static uint32_t CountAdded();
};
