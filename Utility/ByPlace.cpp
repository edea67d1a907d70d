/*
 * Turns a clash of places into a std::logic_error that names both entries.
 */
#include "Utility/ByPlace.h"

#include "Utility/Log.h"

#include <stdexcept>

void detail::RefusePlace(std::string_view kind, double place, std::string_view name, std::string_view taken, double free) {
    // With 7 and 8 taken, a second 7 gets 9 here, which later entries may claim.
    throw std::logic_error(Compose(kind, ": ", name, " can't have place ", place, ", which ", taken, " has; ", free, " may be free"));
}
