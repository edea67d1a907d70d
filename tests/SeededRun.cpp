#include "SeededRun.h"
#include "Utility/Log.h"
#include "Utility/Random/Random.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>

uint64_t SeededRun::Seed() {
    static const uint64_t seed = [] {
        auto* wanted = std::getenv("LEVELS_SEED");
        return wanted ? std::strtoull(wanted, nullptr, 10) : FreeRandom().Next() % 1000000;
    }();
    return seed;
}

namespace {
// Every test begins with the seed, whatever ran before it.
class SeededTests : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        FreeRandom::BeginAllWith(SeededRun::Seed());
        _trace.emplace(__FILE__, __LINE__, Compose("LEVELS_SEED=", SeededRun::Seed(), " repeats this"));
    }
    void OnTestEnd(const testing::TestInfo&) override { _trace.reset(); }

    std::optional<testing::ScopedTrace> _trace;
};

[[maybe_unused]] const bool AreSeeded = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new SeededTests);
    return true;
}();
}  // namespace
