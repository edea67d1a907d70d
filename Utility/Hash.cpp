#include "Utility/Hash.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace {
// Both hashes eat blocks of 64 bytes and end in the same way: a set bit, zeros, the length in bits.
template <size_t Words, class Round>
std::array<uint8_t, Words * 4> Digest(std::string_view text, std::array<uint32_t, Words> state, Round round) {
    std::string end(text.substr(text.size() / 64 * 64));
    end += '\x80';
    end.resize(end.size() + (120 - end.size() % 64) % 64);
    uint64_t bits = uint64_t{text.size()} * 8;
    for (int shift = 56; shift >= 0; shift -= 8)
        end += static_cast<char>(bits >> shift);
    auto eat = [&](std::string_view blocks) {
        for (; blocks.size() >= 64; blocks.remove_prefix(64)) {
            uint32_t words[16];
            for (int i = 0; i < 16; ++i) {
                words[i] = 0;
                for (int k = 0; k < 4; ++k)
                    words[i] = words[i] << 8 | static_cast<uint8_t>(blocks[i * 4 + k]);
            }
            round(state, words);
        }
    };
    eat(text);
    eat(end);
    std::array<uint8_t, Words * 4> digest;
    for (size_t i = 0; i < digest.size(); ++i)
        digest[i] = static_cast<uint8_t>(state[i / 4] >> (24 - i % 4 * 8));
    return digest;
}

constexpr uint32_t Sha256Constants[64] = {
    0x428a2f98, 0x71374491, 0xb5c0fbcf, 0xe9b5dba5, 0x3956c25b, 0x59f111f1, 0x923f82a4, 0xab1c5ed5, 0xd807aa98, 0x12835b01, 0x243185be,
    0x550c7dc3, 0x72be5d74, 0x80deb1fe, 0x9bdc06a7, 0xc19bf174, 0xe49b69c1, 0xefbe4786, 0x0fc19dc6, 0x240ca1cc, 0x2de92c6f, 0x4a7484aa,
    0x5cb0a9dc, 0x76f988da, 0x983e5152, 0xa831c66d, 0xb00327c8, 0xbf597fc7, 0xc6e00bf3, 0xd5a79147, 0x06ca6351, 0x14292967, 0x27b70a85,
    0x2e1b2138, 0x4d2c6dfc, 0x53380d13, 0x650a7354, 0x766a0abb, 0x81c2c92e, 0x92722c85, 0xa2bfe8a1, 0xa81a664b, 0xc24b8b70, 0xc76c51a3,
    0xd192e819, 0xd6990624, 0xf40e3585, 0x106aa070, 0x19a4c116, 0x1e376c08, 0x2748774c, 0x34b0bcb5, 0x391c0cb3, 0x4ed8aa4a, 0x5b9cca4f,
    0x682e6ff3, 0x748f82ee, 0x78a5636f, 0x84c87814, 0x8cc70208, 0x90befffa, 0xa4506ceb, 0xbef9a3f7, 0xc67178f2};
}  // namespace

std::array<uint8_t, 32> Sha256(std::string_view text) {
    constexpr std::array<uint32_t, 8> Start = {0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a,
                                               0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
    return Digest(text, Start, [](auto& state, const uint32_t* block) {
        uint32_t w[64];
        for (int i = 0; i < 64; ++i)
            w[i] = i < 16 ? block[i]
                          : w[i - 16] + w[i - 7] + (std::rotr(w[i - 15], 7) ^ std::rotr(w[i - 15], 18) ^ w[i - 15] >> 3) +
                                (std::rotr(w[i - 2], 17) ^ std::rotr(w[i - 2], 19) ^ w[i - 2] >> 10);
        auto [a, b, c, d, e, f, g, h] = state;
        for (int i = 0; i < 64; ++i) {
            uint32_t one = h + (std::rotr(e, 6) ^ std::rotr(e, 11) ^ std::rotr(e, 25)) + ((e & f) ^ (~e & g)) + Sha256Constants[i] + w[i];
            uint32_t two = (std::rotr(a, 2) ^ std::rotr(a, 13) ^ std::rotr(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
            h = g, g = f, f = e, e = d + one, d = c, c = b, b = a, a = one + two;
        }
        uint32_t sums[8] = {a, b, c, d, e, f, g, h};
        for (int i = 0; i < 8; ++i)
            state[i] += sums[i];
    });
}

std::array<uint8_t, 20> Sha1(std::string_view text) {
    constexpr std::array<uint32_t, 5> Start = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0};
    return Digest(text, Start, [](auto& state, const uint32_t* block) {
        uint32_t w[80];
        for (int i = 0; i < 80; ++i)
            w[i] = i < 16 ? block[i] : std::rotl(w[i - 3] ^ w[i - 8] ^ w[i - 14] ^ w[i - 16], 1);
        auto [a, b, c, d, e] = state;
        for (int i = 0; i < 80; ++i) {
            uint32_t mix = i < 20   ? ((b & c) | (~b & d)) + 0x5a827999
                           : i < 40 ? (b ^ c ^ d) + 0x6ed9eba1
                           : i < 60 ? ((b & c) | (b & d) | (c & d)) + 0x8f1bbcdc
                                    : (b ^ c ^ d) + 0xca62c1d6;
            uint32_t next = std::rotl(a, 5) + mix + e + w[i];
            e = d, d = c, c = std::rotl(b, 30), b = a, a = next;
        }
        uint32_t sums[5] = {a, b, c, d, e};
        for (int i = 0; i < 5; ++i)
            state[i] += sums[i];
    });
}

uint64_t Checksum(std::string_view text) {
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
    std::string text;
    for (size_t i = 0; i < count; ++i)
        for (int shift : {4, 0})
            text += "0123456789abcdef"[bytes[i] >> shift & 15];
    return text;
}

std::string ToBase64(const uint8_t* bytes, size_t count) {
    std::string text;
    for (size_t i = 0; i < count; i += 3) {
        uint32_t three = bytes[i] << 16 | (i + 1 < count ? bytes[i + 1] << 8 : 0) | (i + 2 < count ? bytes[i + 2] : 0);
        for (size_t k = 0; k < 4; ++k)
            text += i + k <= count ? "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"[three >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}
