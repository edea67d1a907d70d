#pragma once

#include <cstdint>
#include <cstdlib>
#include <cstdio>
#include <utility>

// What belongs to each value of an enumeration of the level file. Filled before main() by the .cpp files that define the
// kinds, in no order, so it must not need a constructor to run first.
template <class Type, class Kind, int Size = 64>
class KindTable {
public:
    constexpr KindTable() = default;

    const Kind* Find(Type type) const {
        auto index = static_cast<uint32_t>(type);
        return index < Size && _isKnown[index] ? &_kinds[index] : nullptr;
    }
    bool Add(Type type, Kind kind) {
        auto index = static_cast<uint32_t>(type);
        if (index >= Size || _isKnown[index]) {
            std::fprintf(stderr, "two kinds of one type, or an impossible type: %u\n", index);
            std::abort();
        }
        _kinds[index] = kind;
        return _isKnown[index] = true;
    }
    Kind Exchange(Type type, Kind kind) { return std::exchange(_kinds[static_cast<uint32_t>(type)], kind); }  // of a known type

private:
    Kind _kinds[Size] = {};
    bool _isKnown[Size] = {};
};
