#pragma once

#include <cstdint>

// Simulates different people who play the whole game for a year while servers, networks and devices fail. The same seed repeats a run
// exactly.
struct Year {
    int days = 365;
    uint64_t seed = 1;
    int atOnce = 3;
    int person = 0;  // plays only the person with this number, counted from 1; 0: all
    int won = 0;     // levels that every person has won at the start

    // Prints a line for each person, with the main sources of its rewards. Returns false if something got lost, was given twice, hung or
    // failed.
    bool Show() const;
};
