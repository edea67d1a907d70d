#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "Utility/Random/Random.h"

#include <utility>

// The random generator of the rules. The order of all its random numbers is part of a level: saved seeds must reproduce the same game.
class CardRandomnessProvider {
public:
    explicit CardRandomnessProvider(int64_t seed, bool isFast = false) : _simple(seed), _fast(seed), _isFast(isFast) {}

    int64_t Seed() const { return Implementation().Seed(); }
    void OverrideSeed(int64_t newSeed) { Implementation().OverrideSeed(newSeed); }
    int Range(int min, int max) { return Implementation().Range(min, max); }
    // Like Range(), but max may be below min. For such a range, the simple generator must return the same number as in earlier
    // versions, because saved seeds depend on it. The fast generator doesn't accept such a range, so returns min.
    int RangeOrMin(int min, int max) { return Range(min, _isFast && max < min ? min : max); }
    bool NextBoolean() { return Implementation().NextBoolean(); }

    // Returns a random entry, using one random number. For an empty list returns null and uses none.
    template <class List>
    auto GetRandom(List& list) -> decltype(&list[0]) {
        int count = static_cast<int>(std::size(list));
        return count ? &list[Range(0, count)] : nullptr;
    }

    // Don't correct this shuffle, although it isn't uniform (it swaps entry i with one below i - 1): saved seeds depend on it.
    template <class List>
    void Shuffle(List& list) {
        for (int i = static_cast<int>(list.size()) - 1; i > 0; --i)
            std::swap(list[Implementation().NextInt(i - 1)], list[i]);
    }

    CardFilter GetRandomFilter(RandomCardFilterType type);

private:
    IRandom& Implementation() { return _isFast ? static_cast<IRandom&>(_fast) : _simple; }
    const IRandom& Implementation() const { return const_cast<CardRandomnessProvider*>(this)->Implementation(); }

    SimpleRandom _simple;
    FastRandom _fast;
    bool _isFast;
};
