#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// Fingerprints of texts. Sha256 for everything that matters; Sha1 only where an old protocol asks for it.
std::array<uint8_t, 32> Sha256(std::string_view text);
std::array<uint8_t, 20> Sha1(std::string_view text);

// Finds damage, and nothing else; some fifty times as fast.
uint64_t Checksum(std::string_view text);

std::string MakeSecret();  // 64 digits that nobody guesses, and nobody else gets

std::string ToHex(const uint8_t* bytes, size_t count);
std::string ToBase64(const uint8_t* bytes, size_t count);

template <size_t Size>
std::string ToHex(const std::array<uint8_t, Size>& bytes) {
    return ToHex(bytes.data(), Size);
}
