#pragma once

// Returns whether an entry of the list equals the value. Works for std::vector, arrays and all other types that a `for` loop accepts.
template <class Entries, class Value>
bool Contains(const Entries& list, const Value& value) {
    for (auto& entry : list)
        if (entry == value)
            return true;
    return false;
}
