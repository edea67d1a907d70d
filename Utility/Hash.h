#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// Hashes of texts. Use Sha256 wherever security matters, and Sha1 only where an old protocol requires it.
std::array<uint8_t, 32> Sha256(std::string_view text);
std::array<uint8_t, 20> Sha1(std::string_view text);

// Detects damaged data, but gives no protection against deliberate changes. About fifty times as fast as Sha256.
uint64_t Checksum(std::string_view text);

uint64_t DrawSecureNumber();  // a random number that can't be guessed
std::string MakeSecret();     // 64 random hexadecimal digits that can't be guessed

std::string ToHex(const uint8_t* bytes, size_t count);
std::string ToBase64(const uint8_t* bytes, size_t count);

template <size_t Size>
std::string ToHex(const std::array<uint8_t, Size>& bytes) {
    return ToHex(bytes.data(), Size);
}
