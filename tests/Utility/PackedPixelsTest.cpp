#include "Utility/PackedPixels.h"

#include <gtest/gtest.h>

#include <vector>

TEST(PackedPixels, ComeBackAsTheyWereAndRefuseDamage) {
    std::vector<uint8_t> pixels(300 * 7 * 4);
    for (size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = static_cast<uint8_t>(i * i / 97);
    std::string packed = PackedPixels::Pack(300, 7, pixels.data());

    PackedPixels picture(packed);
    EXPECT_EQ(picture.Width(), 300);
    EXPECT_EQ(picture.Height(), 7);
    std::vector<uint8_t> unpacked(pixels.size());
    picture.Unpack(unpacked.data());
    EXPECT_EQ(unpacked, pixels);

    EXPECT_THROW(PackedPixels("png"), std::runtime_error);
    EXPECT_THROW(PackedPixels(std::string(8, '\xff')), std::runtime_error);
    EXPECT_THROW(PackedPixels(packed.substr(0, packed.size() / 2)).Unpack(unpacked.data()), std::runtime_error);
    std::string taller = packed;
    taller[4] = 8;
    std::vector<uint8_t> room(300 * 8 * 4);
    EXPECT_THROW(PackedPixels(taller).Unpack(room.data()), std::runtime_error);
}
