#pragma once

#include "Utility/FunctionRef.h"

#include <cstddef>

// Calls work(0) to work(count - 1) on several threads; `threads` 0 means one per core. If a call throws, starts no new calls and
// rethrows the first exception at the end. Only for tools, because the program then keeps most of its freed memory.
void InParallel(size_t count, FunctionRef<void(size_t)> work, unsigned threads = 0);
