/*
 * Throws the error for a bad index in List::at.
 */
#include "Utility/List.h"

#include "Utility/Log.h"

#include <stdexcept>

void ThrowNoEntry(size_t index, size_t size) { throw std::out_of_range(Compose("no entry ", index, " in a list of ", size)); }
