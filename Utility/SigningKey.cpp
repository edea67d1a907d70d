#include "Utility/SigningKey.h"

#include "Utility/Hash.h"

#include <openssl/evp.h>

#include <array>
#include <charconv>
#include <memory>
#include <optional>
#include <stdexcept>

namespace {
struct Free {
    void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
    void operator()(EVP_MD_CTX* context) const { EVP_MD_CTX_free(context); }
};
using Key = std::unique_ptr<EVP_PKEY, Free>;
using Context = std::unique_ptr<EVP_MD_CTX, Free>;

template <size_t Size>
std::optional<std::array<uint8_t, Size>> FromHex(std::string_view text) {
    if (text.size() != Size * 2)
        return std::nullopt;

    std::array<uint8_t, Size> bytes;
    for (size_t i = 0; i < Size; ++i) {
        const char* digits = text.data() + i * 2;
        const char* end = digits + 2;
        if (std::from_chars(digits, end, bytes[i], 16).ptr != end)
            return std::nullopt;
    }
    return bytes;
}

Key ReadPrivateKey(std::string_view text) {
    Key key;
    auto bytes = FromHex<32>(text);
    if (bytes)
        key.reset(EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytes->data(), bytes->size()));
    if (!key)
        throw std::runtime_error("a private key is damaged");
    return key;
}

const unsigned char* BytesOf(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
}  // namespace

std::string SigningKey::MakePrivateKey() { return MakeSecret(); }
bool SigningKey::IsPrivateKey(std::string_view text) { return FromHex<32>(text).has_value(); }

std::string SigningKey::PublicKeyOf(std::string_view privateKey) {
    std::array<uint8_t, 32> bytes;
    size_t size = bytes.size();
    if (EVP_PKEY_get_raw_public_key(ReadPrivateKey(privateKey).get(), bytes.data(), &size) != 1)
        throw std::runtime_error("a public key can't be computed");
    return ToHex(bytes);
}

std::string SigningKey::Sign(std::string_view text, std::string_view privateKey) {
    auto key = ReadPrivateKey(privateKey);
    Context context(EVP_MD_CTX_new());
    std::array<uint8_t, 64> signature;
    size_t size = signature.size();
    bool isSigned = EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
                    EVP_DigestSign(context.get(), signature.data(), &size, BytesOf(text), text.size()) == 1;
    if (!isSigned)
        throw std::runtime_error("a text can't be signed");
    return ToHex(signature);
}

bool SigningKey::IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature) {
    auto keyBytes = FromHex<32>(publicKey);
    auto signatureBytes = FromHex<64>(signature);
    if (!keyBytes || !signatureBytes)
        return false;

    Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, keyBytes->data(), keyBytes->size()));
    Context context(EVP_MD_CTX_new());
    return key && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(context.get(), signatureBytes->data(), signatureBytes->size(), BytesOf(text), text.size()) == 1;
}
