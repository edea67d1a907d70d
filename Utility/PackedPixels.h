#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The file format of the game's pictures, compressed with zstd. Unpacking a full screen takes a few milliseconds; a PNG takes 100. A
// file starts with the width and the form as 16-bit numbers and the height as a 32-bit number, all little-endian.
class PackedPixels {
public:
    enum class Form : uint8_t {
        Plain,   // RGBA with premultiplied alpha, the top row first
        Blocks,  // see PixelBlocks
    };
    static std::string Pack(int width, int height, const std::vector<uint8_t>& bytes, Form form = Form::Plain);

    // Reads the header of a packed picture. Throws if it is invalid or the picture has
    // another form. Doesn't copy the text, which must outlive this object.
    explicit PackedPixels(std::string_view packed, Form form = Form::Plain);

    int Width() const { return _width; }
    int Height() const { return _height; }
    void Unpack(std::vector<uint8_t>& bytes) const;  // throws if the data is damaged

private:
    int _width, _height;
    Form _form;
    std::string_view _body;
};
