#pragma once

#include <cstdint>

// The whole game as different people play it, for a year, while servers, networks and devices fail. A seed repeats a run exactly.
struct Year {
    int days = 365;
    uint64_t seed = 1;
    int atOnce = 3;
    int person = 0;  // only this one, from 1; 0: all
    int won = 0;     // levels that all have won before

    // A line for each person, and where their things came from. False: something got lost, was given twice, hung or failed.
    bool Show() const;
};
