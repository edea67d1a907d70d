#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// Encodes pixels in the ETC2 format with alpha (GL_COMPRESSED_RGBA8_ETC2_EAC), which graphics cards read directly. The result takes a
// quarter of the memory of plain RGBA, and the loss of quality is hardly visible.
class PixelBlocks {
public:
    // Mipmap levels: the picture itself, and copies of half and a quarter of its size.
    static constexpr int Levels = 3;
    // Width and height must be multiples of this, so that the smallest level consists of whole blocks.
    static constexpr int SideMultiple = 16;

    static size_t BytesOf(int width, int height);  // of all levels together
    // Expects RGBA pixels with premultiplied alpha, the top row first. Returns the blocks of all levels, the largest first.
    static std::vector<uint8_t> Encode(int width, int height, std::vector<uint8_t> pixels);
};
