#include "Utility/PackedPixels.h"

#include <zstd.h>

#include <stdexcept>

namespace {
constexpr size_t HeadSize = 8;
constexpr int LargestSide = 16384;
constexpr int Level = 3;  // higher ones take four times as long and save a tenth

size_t BytesOf(int width, int height) { return static_cast<size_t>(width) * height * 4; }
}  // namespace

std::string PackedPixels::Pack(int width, int height, const uint8_t* pixels) {
    size_t size = BytesOf(width, height);
    std::string packed(HeadSize + ZSTD_compressBound(size), '\0');
    for (int i = 0; i < 4; ++i) {
        packed[i] = static_cast<char>(width >> (8 * i));
        packed[4 + i] = static_cast<char>(height >> (8 * i));
    }
    size_t written = ZSTD_compress(&packed[HeadSize], packed.size() - HeadSize, pixels, size, Level);
    if (ZSTD_isError(written))
        throw std::runtime_error(std::string("pixels can't be packed: ") + ZSTD_getErrorName(written));
    packed.resize(HeadSize + written);
    return packed;
}

PackedPixels::PackedPixels(std::string_view packed) {
    if (packed.size() < HeadSize)
        throw std::runtime_error("these are no packed pixels: too short");
    auto number = [&](size_t at) {
        uint32_t value = 0;
        for (size_t i = 0; i < 4; ++i)
            value |= static_cast<uint32_t>(static_cast<uint8_t>(packed[at + i])) << (8 * i);
        if (value == 0 || value > LargestSide)
            throw std::runtime_error("these are no packed pixels: impossible size");
        return static_cast<int>(value);
    };
    _width = number(0);
    _height = number(4);
    _body = packed.substr(HeadSize);
}

void PackedPixels::Unpack(uint8_t* pixels) const {
    size_t size = BytesOf(_width, _height);
    size_t written = ZSTD_decompress(pixels, size, _body.data(), _body.size());
    if (ZSTD_isError(written) || written != size)
        throw std::runtime_error("packed pixels are damaged");
}
