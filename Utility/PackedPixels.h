#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// How pictures lie on disk, packed by zstd: a few milliseconds for a whole screen, where PNG takes 100. They start with their
// width and their form, as 16-bit numbers (low byte first), and their height, as one of 32.
class PackedPixels {
public:
    enum class Form : uint8_t {
        Plain,   // red, green, blue, alpha, the colours multiplied by the alpha; the upper row comes first
        Blocks,  // see PixelBlocks
    };
    static std::string Pack(int width, int height, const std::vector<uint8_t>& bytes, Form form = Form::Plain);

    // Throws when these are no packed pixels of this form. The text must outlive it.
    explicit PackedPixels(std::string_view packed, Form form = Form::Plain);

    int Width() const { return _width; }
    int Height() const { return _height; }
    void Unpack(std::vector<uint8_t>& bytes) const;  // throws when they are damaged

private:
    int _width, _height;
    Form _form;
    std::string_view _body;
};
