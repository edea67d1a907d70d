#pragma once

#include "Utility/Log.h"
#include "Utility/Random/Random.h"

#include <gtest/gtest.h>

#include <cstdlib>

// Each run plays other levels, and in other ways. LEVELS_SEED=4711 does it again as that run did.
struct SeededRun {
    SeededRun() { FreeRandom::BeginAllWith(Seed()); }
    static uint64_t Seed() {
        static const uint64_t seed = [] {
            auto* wanted = std::getenv("LEVELS_SEED");
            return wanted ? std::strtoull(wanted, nullptr, 10) : FreeRandom().Next() % 1000000;
        }();
        return seed;
    }

    testing::ScopedTrace trace{__FILE__, __LINE__, Compose("LEVELS_SEED=", Seed(), " repeats this")};
};
