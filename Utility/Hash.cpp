/*
 * Makes digests with OpenSSL, a fast checksum of its own and text forms of bytes, and draws random
 * numbers from the system. Digest and DrawSecureNumber throw when the call below them fails, so a
 * caller doesn't go on with an unfilled result. MakeSecret builds on DrawSecureNumber and ToHex.
 */
#include "Utility/Hash.h"

#include <openssl/evp.h>
#include <openssl/sha.h>

#include <algorithm>
#include <bit>
#include <cerrno>
#include <cstring>
#include <stdexcept>
#include <system_error>

#include <unistd.h>

namespace {
template <size_t Size>
std::array<uint8_t, Size> Digest(std::string_view text, unsigned char* (*hash)(const unsigned char*, size_t, unsigned char*)) {
    std::array<uint8_t, Size> digest;
    if (!hash(reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest.data()))
        throw std::runtime_error("a hash can't be computed");
    return digest;
}
}  // namespace

std::array<uint8_t, 32> Sha256(std::string_view text) { return Digest<32>(text, &SHA256); }
std::array<uint8_t, 20> Sha1(std::string_view text) { return Digest<20>(text, &SHA1); }

// Save files contain this checksum, so its result must never change.
uint64_t Checksum(std::string_view text) {
    // Starts from the length because the last word is filled up with zeros: "a" and "a" plus a
    // zero byte give the same word, but start from 1 and 2.
    uint64_t sum = text.size();
    while (!text.empty()) {
        uint64_t word = 0;
        size_t count = std::min(text.size(), sizeof word);
        std::memcpy(&word, text.data(), count);
        sum = std::rotl((sum ^ word) * 0x9e3779b97f4a7c15, 29);
        text.remove_prefix(count);
    }
    return sum;
}

std::string ToHex(const uint8_t* bytes, size_t count) {
    constexpr const char* Digits = "0123456789abcdef";
    std::string text;
    for (size_t i = 0; i < count; ++i) {
        text += Digits[bytes[i] >> 4];
        text += Digits[bytes[i] & 15];
    }
    return text;
}

std::string ToBase64(const uint8_t* bytes, size_t count) {
    // Each started group of 3 bytes takes 4 characters: 4 bytes need (4 + 2) / 3 * 4 = 8.
    // EVP_EncodeBlock also writes a closing zero, which falls on the string's own terminator.
    std::string text((count + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes, static_cast<int>(count));
    return text;
}

// Don't use std::random_device: it returns what the processor's random generator gives, and some processors often give 0. The system mixes
// several sources.
uint64_t DrawSecureNumber() {
    uint64_t number = 0;
    if (getentropy(&number, sizeof number) != 0)
        throw std::system_error(errno, std::generic_category(), "the system has no random numbers");
    return number;
}

std::string MakeSecret() {
    std::string secret;
    // 4 numbers of 8 bytes, with 2 digits for each byte, make 64 digits.
    for (int i = 0; i < 4; ++i) {
        uint64_t part = DrawSecureNumber();
        secret += ToHex(reinterpret_cast<const uint8_t*>(&part), sizeof part);
    }
    return secret;
}
