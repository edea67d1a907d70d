#pragma once

#include <cstdint>

// Simulates players who take part in one competition after another on the local server, and prints their places.
struct Cups {
    static bool Show(int cups, uint64_t seed, int movesPerMistake);  // returns whether all places are as expected
};
