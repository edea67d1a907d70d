#pragma once

#include <cstdint>

// The tests use another seed in each run. It determines the levels, the random moves and the date. LEVELS_SEED=4711 repeats the run with
// this seed, also for a single test.
namespace SeededRun {
uint64_t Seed();
}
