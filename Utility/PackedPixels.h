#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// How the pages of the sprites lie on disk: width and height as two 32-bit numbers (low byte first), then the pixels
// packed by zstd. A pixel is red, green, blue, alpha, the colours multiplied by the alpha; the upper row comes first.
// So a page of 2048 × 2048 is ready for the graphics card in some 7 ms, where PNG takes 100.
class PackedPixels {
public:
    static std::string Pack(int width, int height, const uint8_t* pixels);

    // Throws when these are no packed pixels. The text must outlive it.
    explicit PackedPixels(std::string_view packed);

    int Width() const { return _width; }
    int Height() const { return _height; }
    void Unpack(uint8_t* pixels) const;  // writes width × height × 4 bytes; throws when they are damaged

private:
    int _width, _height;
    std::string_view _body;
};
