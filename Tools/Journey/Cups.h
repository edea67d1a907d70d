#pragma once

#include <cstdint>

// Players who take part in one competition after the other, on the local server, and the places where they end.
struct Cups {
    static bool Show(int cups, uint64_t seed, int slipsEvery);  // true: everybody stood where they should
};
