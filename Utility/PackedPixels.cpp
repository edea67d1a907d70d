#include "Utility/PackedPixels.h"

#include "Utility/PixelBlocks.h"

#include <zstd.h>

#include <stdexcept>

namespace {
constexpr size_t HeadSize = 8;  // two bytes for the width, two for the form and four for the height
constexpr int MaxSide = 16384;

// Returns the compression level. Level 12 takes four times as long as level 3. It would make
// plain pixels, which only the build reads, just a tenth smaller.
constexpr int CompressionLevelOf(PackedPixels::Form form) { return form == PackedPixels::Form::Plain ? 3 : 12; }

size_t BytesOf(int width, int height, PackedPixels::Form form) {
    if (form == PackedPixels::Form::Plain)
        return static_cast<size_t>(width) * height * 4;
    return PixelBlocks::BytesOf(width, height);
}
}  // namespace

// Returns the file of a picture: the header that PackedPixels.h describes, then the compressed pixels.
std::string PackedPixels::Pack(int width, int height, const std::vector<uint8_t>& bytes, Form form) {
    if (bytes.size() != BytesOf(width, height, form))
        throw std::invalid_argument("pixels can't be packed: there are more or fewer than their size says");

    // The lowest byte of each number comes first. The second byte of the form and the last two bytes of the height stay 0.
    std::string packed(HeadSize + ZSTD_compressBound(bytes.size()), '\0');
    packed[0] = static_cast<char>(width);
    packed[1] = static_cast<char>(width >> 8);
    packed[2] = static_cast<char>(form);
    packed[4] = static_cast<char>(height);
    packed[5] = static_cast<char>(height >> 8);

    size_t written = ZSTD_compress(&packed[HeadSize], packed.size() - HeadSize, bytes.data(), bytes.size(), CompressionLevelOf(form));
    if (ZSTD_isError(written))
        throw std::runtime_error(std::string("pixels can't be packed: ") + ZSTD_getErrorName(written));
    packed.resize(HeadSize + written);
    return packed;
}

PackedPixels::PackedPixels(std::string_view packed, Form form) : _form(form) {
    if (packed.size() < HeadSize)
        throw std::runtime_error("these are no packed pixels: too short");

    auto readNumber = [&](size_t position) {
        return static_cast<uint8_t>(packed[position]) | static_cast<uint8_t>(packed[position + 1]) << 8;
    };
    _width = readNumber(0);
    _height = readNumber(4);
    int upperHalfOfHeight = readNumber(6);  // the height has four bytes, but MaxSide fits into two
    if (readNumber(2) != static_cast<int>(form) || upperHalfOfHeight != 0)
        throw std::runtime_error("these are no packed pixels of this form");
    if (_width == 0 || _width > MaxSide || _height == 0 || _height > MaxSide)
        throw std::runtime_error("these are no packed pixels: impossible size");
    _body = packed.substr(HeadSize);
}

void PackedPixels::Unpack(std::vector<uint8_t>& bytes) const {
    bytes.resize(BytesOf(_width, _height, _form));
    size_t written = ZSTD_decompress(bytes.data(), bytes.size(), _body.data(), _body.size());
    if (ZSTD_isError(written) || written != bytes.size())
        throw std::runtime_error("packed pixels are damaged");
}
