#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <utility>

// A random generator with a seed. A saved seed must reproduce the same deal on every device, for years. So never change how the
// implementations compute their numbers or how many they draw, even where it looks odd.
class IRandom {
public:
    virtual ~IRandom() = default;

    virtual int64_t Seed() const = 0;
    virtual void SetSeed(int64_t value) = 0;
    virtual void OverrideSeed(int64_t newSeed) = 0;
    virtual int32_t Range(int32_t min, int32_t max) = 0;  // max is excluded
    virtual bool NextBoolean() = 0;
    virtual int32_t NextInt() = 0;
    virtual int32_t NextInt(int32_t max) = 0;  // from 0, max is excluded
};

// An xorshift generator on four signed 64-bit words.
class FastRandom final : public IRandom {
public:
    explicit FastRandom(int64_t seed) { OverrideSeed(seed); }

    // Returns the first of the four state words, which changes with every draw.
    // OverrideSeed(Seed()) doesn't continue the sequence, because it resets the other three words.
    int64_t Seed() const override { return static_cast<int64_t>(_x); }
    void SetSeed(int64_t value) override { _x = static_cast<uint64_t>(value); }
    void OverrideSeed(int64_t newSeed) override;
    // Throws if upperBound is below lowerBound. Draws a number even if both are equal.
    int32_t Range(int32_t lowerBound, int32_t upperBound) override;
    bool NextBoolean() override;  // always returns false, but draws a number
    int32_t NextInt() override;
    int32_t NextInt(int32_t max) override { return Range(0, max); }
    double NextDouble();

private:
    void Step();

    uint64_t _x, _y, _z, _w;
};

// A 48-bit linear congruential generator. Its seed is its complete state.
class SimpleRandom final : public IRandom {
public:
    explicit SimpleRandom(int64_t seed) : _seed(static_cast<uint64_t>(seed)) {}

    int64_t Seed() const override { return static_cast<int64_t>(_seed); }
    void SetSeed(int64_t value) override { _seed = static_cast<uint64_t>(value); }
    void OverrideSeed(int64_t newSeed) override { SetSeed(newSeed); }
    int32_t Range(int32_t min, int32_t max) override;  // draws no number if min and max are equal
    bool NextBoolean() override { return Next(1) != 0; }
    int32_t NextInt() override { return Next(32); }
    int32_t NextInt(int32_t max) override;  // may draw several numbers
    int64_t NextLong();

private:
    int32_t Next(int bits);

    uint64_t _seed;
};

// A generator for everything that needn't be reproducible. Without a seed, its numbers differ in every run.
class FreeRandom {
public:
    FreeRandom();
    explicit FreeRandom(uint64_t seed) : _state(seed) {}
    // Makes all generators that this thread creates without a seed from now on reproducible, for tests.
    static void SeedAll(uint64_t seed) { Source() = FreeRandom(seed); }

    uint64_t Next();
    int32_t Range(int32_t min, int32_t max) {  // max is excluded; returns min if the range is empty
        return max <= min ? min : min + static_cast<int32_t>(Next() % (static_cast<uint64_t>(max) - static_cast<uint64_t>(min)));
    }
    double NextDouble() { return static_cast<double>(Next() >> 11) * 0x1.0p-53; }

    template <class List>
    auto& Pick(List& list) {
        if (list.empty())
            throw std::out_of_range("nothing to pick from");
        return list[static_cast<size_t>(Next() % list.size())];
    }

    // Moves every entry to another place, so not every order is possible (Sattolo's algorithm). For a fair shuffle use KilnShuffle.
    template <class List>
    void Shuffle(List& list) {
        for (size_t i = list.size(); i-- > 1;)
            std::swap(list[static_cast<size_t>(Next() % i)], list[i]);
    }

    // Shuffles so that every order is equally likely.
    template <class List>
    void KilnShuffle(List& list) {
        for (size_t i = 0; i + 1 < list.size(); ++i)
            std::swap(list[i], list[i + static_cast<size_t>(Next() % (list.size() - i))]);
    }

private:
    static FreeRandom& Source();

    uint64_t _state;
};
