#pragma once

#include <cstdint>

// Lets players of several kinds come back day after day.
struct Purse {
    // A week in each line, then where the coins came from and went. False: something got lost, or was given twice.
    static bool Show(int days, uint64_t seed);
};
