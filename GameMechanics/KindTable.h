#pragma once

#include <cstdint>
#include <cstdlib>
#include <cstdio>

// Maps the values of an enumeration in the level file to what the code has registered for each of them. The .cpp files that define the
// kinds fill the table before main(), in no particular order. So declare each table constinit: a constructor that runs at startup could
// erase entries that were already added.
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

private:
    Kind _kinds[Size] = {};
    bool _isKnown[Size] = {};
};
