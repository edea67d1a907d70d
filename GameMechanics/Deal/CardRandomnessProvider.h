#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "Utility/Random/Random.h"

#include <utility>

// A seeded generator as the rules use it. The order of every draw is part of a level's seed.
class CardRandomnessProvider {
public:
    explicit CardRandomnessProvider(int64_t seed, bool isFast = false) : _simple(seed), _fast(seed), _isFast(isFast) {}

    int64_t Seed() const { return Implementation().Seed(); }
    void OverrideSeed(int64_t newSeed) { Implementation().OverrideSeed(newSeed); }
    int Range(int min, int max) { return Implementation().Range(min, max); }
    // For bounds that may cross: the simple generator draws as it always did, the fast one would refuse.
    int RangeOrMin(int min, int max) { return Range(min, _isFast && max < min ? min : max); }
    bool NextBoolean() { return Implementation().NextBoolean(); }

    // One of the entries, by one draw; null and no draw for an empty list.
    template <class List>
    auto GetRandom(List& list) -> decltype(&list[0]) {
        int count = static_cast<int>(std::size(list));
        return count ? &list[Range(0, count)] : nullptr;
    }

    // Not an even shuffle, and not to be mended: i is swapped with one below i - 1.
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
