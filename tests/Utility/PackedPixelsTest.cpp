#include "Utility/PackedPixels.h"
#include "Utility/PixelBlocks.h"

#include <gtest/gtest.h>

TEST(PackedPixels, UnpacksSamePixelsAndRefusesDamagedData) {
    std::vector<uint8_t> pixels(300 * 7 * 4);
    for (size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = static_cast<uint8_t>(i * i / 97);
    std::string packed = PackedPixels::Pack(300, 7, pixels);

    PackedPixels picture(packed);
    EXPECT_EQ(picture.Width(), 300);
    EXPECT_EQ(picture.Height(), 7);
    std::vector<uint8_t> unpacked;
    picture.Unpack(unpacked);
    EXPECT_EQ(unpacked, pixels);

    EXPECT_THROW(PackedPixels("png"), std::runtime_error);
    EXPECT_THROW(PackedPixels(std::string(8, '\xff')), std::runtime_error);
    EXPECT_THROW(PackedPixels(packed, PackedPixels::Form::Blocks), std::runtime_error);
    EXPECT_THROW(PackedPixels(packed.substr(0, packed.size() / 2)).Unpack(unpacked), std::runtime_error);
    std::string taller = packed;
    taller[4] = 8;
    EXPECT_THROW(PackedPixels(taller).Unpack(unpacked), std::runtime_error);
}

TEST(PixelBlocks, RefusesSizesThatNeedPartialBlocks) {
    EXPECT_THROW(PixelBlocks::Encode(24, 16, std::vector<uint8_t>(24 * 16 * 4)), std::invalid_argument);
    EXPECT_EQ(PixelBlocks::Encode(32, 16, std::vector<uint8_t>(32 * 16 * 4)).size(), 32 * 16 + 16 * 8 + 8 * 4u);
}
