#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// Pixels as graphics cards read them: blocks of 4 × 4 in 16 bytes (ETC2 with alpha, GL_COMPRESSED_RGBA8_ETC2_EAC), a quarter
// of what they take otherwise. What is lost can hardly be seen.
class PixelBlocks {
public:
    // The picture itself and smaller copies of half and a quarter of its size, for where it is shown small.
    static constexpr int Levels = 3;
    // Both sides must be multiples of this, so that the smallest copy has whole blocks.
    static constexpr int Whole = 16;

    static size_t BytesOf(int width, int height);  // of all levels
    // A pixel is red, green, blue, alpha, the colours multiplied by the alpha; the upper row comes first.
    static std::vector<uint8_t> Encode(int width, int height, std::vector<uint8_t> pixels);
};
