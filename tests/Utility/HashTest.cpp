#include "Utility/Hash.h"
#include "Utility/SigningKey.h"

#include <gtest/gtest.h>

// Devices and servers that are in use compare these hashes.
TEST(Hash, ResultsNeverChange) {
    EXPECT_EQ(ToHex(Sha256("")), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(ToHex(Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    for (auto [text, encoded] : {std::pair<std::string, const char*>{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}})
        EXPECT_EQ(ToBase64(reinterpret_cast<const uint8_t*>(text.data()), text.size()), encoded);
}

// The first example of the standard for Ed25519.
TEST(SigningKey, SignsAndFindsForgeries) {
    constexpr const char *privateKey = "9d61b19deffd5a60ba844af492ec2cc44449c5697b326919703bac031cae7f60",
                         *publicKey = "d75a980182b10ab7d54bfed3c964073a0ee172f3daa62325af021a68f707511a";
    EXPECT_EQ(SigningKey::PublicKeyOf(privateKey), publicKey);
    auto signature = SigningKey::Sign("", privateKey);
    EXPECT_EQ(
        signature,
        "e5564300c360ac729086e2cc806e828a84877f1eb8e5d974d873e065224901555fb8821590a33bacc61e39701cf9b46bd25bf5f0595bbe24655141438e7a100b");
    EXPECT_TRUE(SigningKey::IsSignedBy(publicKey, "", signature));
    EXPECT_FALSE(SigningKey::IsSignedBy(publicKey, "x", signature));
    EXPECT_FALSE(SigningKey::IsSignedBy(SigningKey::PublicKeyOf(SigningKey::MakePrivateKey()), "", signature));
    for (auto* damaged : {"", "d7", "x75a980182b10ab7d54bfed3c964073a0ee172f3daa62325af021a68f707511a"})
        EXPECT_FALSE(SigningKey::IsSignedBy(damaged, "", signature));
}
