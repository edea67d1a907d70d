#pragma once

#include <cstdint>

// Simulates players of several kinds who come back every day, and prints what they earn and spend.
struct Purse {
    // Prints a line for each week, then the sources and uses of coins. Returns false if something got lost or was given twice.
    static bool Show(int days, uint64_t seed);
};
