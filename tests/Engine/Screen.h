#pragma once

#include "Engine/Graphics/Window.h"
#include "Utility/PackedPixels.h"
#include "Utility/PixelBlocks.h"

#include <fstream>
#include <ostream>

// One small hidden window for all tests, because opening a window is slow.
inline Window& TestWindow() {
    static Window window({.title = "test", .width = 270, .height = 480, .isHidden = true});
    return window;
}

struct Pixel {
    int r, g, b;
    bool operator==(const Pixel&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Pixel& pixel) { return out << pixel.r << ' ' << pixel.g << ' ' << pixel.b; }
};

// Saves a sprite as Tools/Art does. Both sides of the picture must be multiples of 16.
inline void WriteSprite(const std::string& path, const Picture& picture) {
    auto blocks = PixelBlocks::Encode(picture.width, picture.height, picture.pixels);
    std::ofstream(path, std::ios::binary) << PackedPixels::Pack(picture.width, picture.height, blocks, PackedPixels::Form::Blocks);
}

// Returns the colour that a picture of this window has at a place of the world.
inline Pixel Seen(const Picture& picture, Vector2 place) {
    constexpr float WorldHeight = 1920, WorldUnitsOfPixel = 4;  // the window is 480 pixels high
    auto row = static_cast<size_t>((WorldHeight - place.y) / WorldUnitsOfPixel);
    auto column = static_cast<size_t>(place.x / WorldUnitsOfPixel);
    auto* pixel = &picture.pixels[(row * picture.width + column) * 4];
    return {pixel[0], pixel[1], pixel[2]};
}
