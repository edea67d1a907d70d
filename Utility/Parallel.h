#pragma once

#include "Utility/FunctionRef.h"

#include <cstddef>

// Calls work(0) to work(count - 1) on so many threads; 0: as many as there are cores. After a failure no new ones begin, and
// the first failure is thrown. For tools: freed memory stays with the program from then on.
void InParallel(size_t count, FunctionRef<void(size_t)> work, unsigned threads = 0);
