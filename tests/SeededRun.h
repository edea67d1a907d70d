#pragma once

#include <cstdint>

// Each run plays other levels, and in other ways. LEVELS_SEED=4711 does it again as that run did, also a single test of it.
namespace SeededRun {
uint64_t Seed();
}
