#include "Utility/Hash.h"

#include <gtest/gtest.h>

// Devices and servers that are in use compare these hashes.
TEST(Hash, ResultsNeverChange) {
    EXPECT_EQ(ToHex(Sha256("")), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(ToHex(Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    for (auto [text, encoded] : {std::pair<std::string, const char*>{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}})
        EXPECT_EQ(ToBase64(reinterpret_cast<const uint8_t*>(text.data()), text.size()), encoded);
}
