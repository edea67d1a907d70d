#include "Utility/Random/WeightedList.h"

#include <gtest/gtest.h>

#include <functional>

namespace {
template <class Random>
std::vector<int> Draws(int64_t seed, int count, std::function<int(Random&)> draw) {
    Random random(seed);
    std::vector<int> numbers;
    for (int i = 0; i < count; ++i)
        numbers.push_back(draw(random));
    return numbers;
}
using Numbers = std::vector<int>;
}  // namespace

TEST(Random, AStoredSeedGivesTheSameNumbersForEver) {
    using F = FastRandom;
    using S = SimpleRandom;
    EXPECT_EQ(Draws<F>(1, 5, [](F& r) { return r.NextInt(100); }), (Numbers{12, 12, 10, 58, 9}));
    EXPECT_EQ(Draws<F>(1, 6, [](F& r) { return r.Range(0, 52); }), (Numbers{6, 6, 5, 30, 5, 2}));
    EXPECT_EQ(Draws<F>(1, 3, [](F& r) { return r.Range(-25, 25); }), (Numbers{-19, -19, -20}));
    EXPECT_EQ(Draws<F>(12345, 5, [](F& r) { return r.NextInt(100); }), (Numbers{13, 10, 10, 58, 2}));
    EXPECT_EQ(F(1).NextDouble(), 0.1272787661291659);
    EXPECT_EQ(Draws<S>(1, 5, [](S& r) { return r.NextInt(100); }), (Numbers{74, 78, 24, 20, 27}));
    EXPECT_EQ(Draws<S>(1, 6, [](S& r) { return r.Range(0, 52); }), (Numbers{26, 22, 24, 32, 3, 32}));
    EXPECT_EQ(Draws<S>(1, 3, [](S& r) { return r.NextInt(64); }), (Numbers{0, 46, 55}));
    EXPECT_EQ(Draws<S>(1, 5, [](S& r) { return r.NextBoolean(); }), (Numbers{0, 1, 1, 0, 1}));
    EXPECT_EQ(Draws<S>(12345, 5, [](S& r) { return r.NextInt(100); }), (Numbers{37, 65, 47, 68, 34}));
    S one(1);
    one.NextInt();
    EXPECT_EQ(one.Seed(), 0x5DEECE678);
}

TEST(Random, HandlesEmptyAndReversedRanges) {
    FastRandom fast(7);
    EXPECT_EQ(fast.Range(5, 5), 5);
    EXPECT_NE(fast.Seed(), 7) << "FastRandom must draw a number even if the range is empty";
    auto before = fast.Seed();
    EXPECT_THROW(fast.NextInt(-1), std::out_of_range);
    EXPECT_EQ(fast.Seed(), before);
    SimpleRandom simple(7);
    EXPECT_EQ(simple.Range(5, 5), 5);
    EXPECT_EQ(simple.Seed(), 7);
    EXPECT_EQ(simple.Range(0, -1), 0);
    std::vector<int> none;
    EXPECT_THROW(FreeRandom(7).Pick(none), std::out_of_range);
    EXPECT_GE(fast.Range(INT32_MIN, INT32_MAX), INT32_MIN);
}

TEST(WeightedList, LastItemGetsRemainingProbability) {
    struct Prize {
        char name;
        double share;
        double GetProbability() const { return share; }
    };
    WeightedList<Prize> list;
    EXPECT_THROW(list.ChoseItem(0.5), std::logic_error);
    for (auto prize : {Prize{'a', 0.2}, {'b', 0.3}, {'c', 0.1}, {'d', 0}})
        list.Add(prize);
    for (auto [draw, name] : {std::pair{0.2, 'a'}, {0.21, 'b'}, {0.5, 'b'}, {0.51, 'c'}, {0.99, 'c'}})
        EXPECT_EQ(list.ChoseItem(draw).name, name) << draw;
}
