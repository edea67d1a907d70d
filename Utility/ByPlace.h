#pragma once

#include <string_view>
#include <vector>

namespace detail {
[[noreturn]] void RefusePlace(std::string_view kind, double place, std::string_view name, std::string_view taken, double free);
}

// For what has no other name: a place such as 1.5 can't be part of one.
#define NAMED_BY_LINE(name) NAME_AND_LINE(name, __LINE__)
#define NAME_AND_LINE(name, line) JOINED_NAME(name, line)
#define JOINED_NAME(name, line) name##line

// What enters itself from files that know nothing of each other, each at a place of its own, and is served in that order:
//
//     static auto& buttons = *new ByPlace<std::string>("home's left column");
//     buttons.Enter(7, "PiggyBank", "UI/HomeScreen/Buttons/PiggyBank");
//
// Two at one place are a mistake that no compiler sees, so the second is refused with both names. Before main() that ends the
// program at once, with the message.
template <class T>
class ByPlace {
public:
    struct Entry {
        double place;
        std::string_view name;
        T value;
    };

    explicit ByPlace(std::string_view kind) : _kind(kind) {}  // for the message

    bool Enter(double place, std::string_view name, T value) {
        auto next = _entries.begin();
        while (next != _entries.end() && next->place < place)
            ++next;
        if (next != _entries.end() && next->place == place)
            detail::RefusePlace(_kind, place, name, next->name, NextFree(place));
        _entries.insert(next, {place, name, std::move(value)});
        return true;
    }

    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    std::vector<T> Values() const {
        std::vector<T> values;
        for (auto& entry : _entries)
            values.push_back(entry.value);
        return values;
    }

private:
    double NextFree(double place) const {
        for (auto& entry : _entries)
            if (entry.place == place)
                ++place;
        return place;
    }

    std::string_view _kind;
    std::vector<Entry> _entries;
};
