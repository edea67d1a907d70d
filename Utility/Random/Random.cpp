#include "Utility/Random/Random.h"

#include "Utility/Hash.h"
#include "Utility/Log.h"

#include <stdexcept>

// The state consists of signed numbers, but is computed with unsigned ones, because signed overflow is undefined. Shifts to the right
// must still copy the sign bit: saved seeds depend on it.
namespace {
uint64_t ShiftRight(uint64_t value, int bits) { return static_cast<uint64_t>(static_cast<int64_t>(value) >> bits); }

constexpr uint64_t Y = 842502087, Z = 3579807591, W = 273326509;
constexpr double RealUnitInt = 4.656612873077393e-10;    // 1 / 2^31
constexpr double RealUnitUint = 2.3283064365386963e-10;  // 1 / 2^32
}  // namespace

void FastRandom::OverrideSeed(int64_t newSeed) {
    _x = static_cast<uint64_t>(newSeed);
    _y = Y;
    _z = Z;
    _w = W;
}

void FastRandom::Step() {
    uint64_t t = _x ^ (_x << 11);
    uint64_t next = t ^ ShiftRight(t, 8) ^ _w ^ ShiftRight(_w, 19);
    _x = _y;
    _y = _z;
    _z = _w;
    _w = next;
}

double FastRandom::NextDouble() {
    Step();
    return static_cast<double>(_w & 0x7FFFFFFF) * RealUnitInt;
}

bool FastRandom::NextBoolean() { return static_cast<int32_t>(NextDouble()) != 0; }
int32_t FastRandom::NextInt() { return static_cast<int32_t>(NextDouble() * 2147483647.0); }

// Returns a random number from lowerBound to upperBound - 1. Saved seeds depend on every detail.
int32_t FastRandom::Range(int32_t lowerBound, int32_t upperBound) {
    if (upperBound < lowerBound)
        throw std::out_of_range(Compose("upperBound must be >=lowerBound, not ", upperBound));

    double fraction = NextDouble();
    int64_t span = static_cast<int64_t>(upperBound) - lowerBound;
    if (span <= INT32_MAX)
        return lowerBound + static_cast<int32_t>(fraction * static_cast<double>(span));

    // NextDouble() has only used 31 bits of the random number in _w. Such a large span needs 32 bits.
    double fineFraction = static_cast<double>(_w & 0xFFFFFFFF) * RealUnitUint;
    auto offset = static_cast<int64_t>(fineFraction * static_cast<double>(span));
    return static_cast<int32_t>(lowerBound + offset);
}

int32_t SimpleRandom::Next(int bits) {
    _seed = (_seed * 0x5DEECE66D + 11) & 0xFFFFFFFFFFFF;
    return static_cast<int32_t>(static_cast<uint32_t>(_seed >> (48 - bits)));
}

// Returns a random number from 0 to max - 1. Range() passes a negative max if its span is too large for int32_t. Don't correct what happens
// then, because saved seeds depend on it.
int32_t SimpleRandom::NextInt(int32_t max) {
    auto unsignedMax = static_cast<uint32_t>(max);
    bool isPowerOfTwo = (unsignedMax & (unsignedMax - 1)) == 0;  // also true for 0
    if (isPowerOfTwo) {
        int64_t product = static_cast<int64_t>(Next(31)) * max;
        return static_cast<int32_t>(product >> 31);
    }

    // Divide all 31-bit numbers into blocks of `max` numbers. Draw again if the number lies in the last block, which is incomplete.
    // Otherwise small results would be slightly more likely.
    while (true) {
        int32_t number = Next(31);
        int32_t placeInBlock = number % max;
        int64_t lastOfBlock = static_cast<int64_t>(number) - placeInBlock + max - 1;
        // If max is negative, the results are those of -max, but all numbers below -2 * max are drawn again. So if max is -2^30 or less,
        // the loop never ends.
        bool isBlockComplete = lastOfBlock >= 0 && lastOfBlock <= INT32_MAX;
        if (isBlockComplete)
            return placeInBlock;
    }
}

int64_t SimpleRandom::NextLong() {
    auto high = static_cast<uint64_t>(static_cast<int64_t>(Next(32))) << 32;
    auto low = static_cast<uint64_t>(static_cast<int64_t>(Next(32)));
    return static_cast<int64_t>(high + low);
}

// Returns a random number from min to max - 1.
int32_t SimpleRandom::Range(int32_t min, int32_t max) {
    if (min == max)
        return min;
    // Unsigned, because the span may be too large for int32_t. It then becomes negative.
    auto span = static_cast<int32_t>(static_cast<uint32_t>(max) - static_cast<uint32_t>(min));
    return static_cast<int32_t>(static_cast<uint32_t>(min) + static_cast<uint32_t>(NextInt(span)));
}

// Creates the seeds of all generators of a thread. Asking the system each time
// would be too slow: solvers start thousands of games a second.
FreeRandom& FreeRandom::Source() {
    thread_local FreeRandom source(DrawSecureNumber());
    return source;
}

FreeRandom::FreeRandom() : _state(Source().Next()) {}

uint64_t FreeRandom::Next() {
    uint64_t z = _state += 0x9E3779B97F4A7C15;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return z ^ (z >> 31);
}
