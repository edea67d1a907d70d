#pragma once

#include <climits>
#include <string_view>
#include <utility>
#include <vector>

// ---- The names of an enumeration

// Returns "ModelOrder::WalletModel", or nothing if the enumeration has no such value.
template <auto Value>
constexpr std::string_view EnumeratorName() {
    std::string_view name = __PRETTY_FUNCTION__;  // contains "Value = ModelOrder::WalletModel]" or "Value = (ModelOrder)48]"
    name.remove_prefix(name.find("Value = ") + 8);
    name = name.substr(0, name.find_first_of(";]"));  // g++ writes "[with auto Value = ModelOrder::WalletModel; ...]"
    char first = name[name.rfind(')') + 1];
    return first >= '0' && first <= '9' ? "" : name;
}

// Returns "WalletModel" for "ModelOrder::WalletModel".
constexpr std::string_view WithoutScope(std::string_view name) { return name.substr(name.rfind(':') + 1); }

// Returns all names of an enumeration whose values are 0, 1, 2 and so on.
template <class Enum, int count = 0>
std::vector<std::string_view> EnumeratorNames() {
    if constexpr (!EnumeratorName<static_cast<Enum>(count)>().empty())
        return EnumeratorNames<Enum, count + 1>();
    else
        return []<int... values>(std::integer_sequence<int, values...>) {
            return std::vector<std::string_view>{EnumeratorName<static_cast<Enum>(values)>()...};
        }(std::make_integer_sequence<int, count>());
}

// ---- Registrations

// Checks that each name of the enumeration is registered exactly once.
class RegistrationOrder {
protected:
    explicit RegistrationOrder(std::vector<std::string_view> names) : _names(std::move(names)), _isRegistered(_names.size()) {}

    std::string_view Register(int place);  // returns the name without its enumeration; throws if it is registered already
    void CheckComplete();                  // throws if a name isn't registered

private:
    std::vector<std::string_view> _names;
    std::vector<bool> _isRegistered;
    bool _isComplete = false;
};

// A list whose entries are registered by features, in their own .cpp files and before main(). An enumeration lists the names of all
// entries in their order:
//
//     enum class BonusEventOrder { Cup, ButtonJar };
//     static auto& events = *new Registrations<BonusEvent>(EnumeratorNames<BonusEventOrder>());
//     static const bool isCupRegistered = events.Add(BonusEventOrder::Cup, {…});
//
// If a name is registered twice, the program ends at its start, with a message. If a name is missing, the first use of the list throws.
template <class T>
class Registrations : RegistrationOrder {
public:
    struct Entry {
        int place;
        std::string_view name;  // "Cup"
        T value;
    };

    explicit Registrations(std::vector<std::string_view> names) : RegistrationOrder(std::move(names)) {}

    template <class Order>
    bool Add(Order order, T value) {
        int place = static_cast<int>(order);
        auto next = _entries.begin();
        while (next != _entries.end() && next->place <= place)
            ++next;
        _entries.insert(next, {place, Register(place), std::move(value)});
        return true;
    }

    auto begin() {
        CheckComplete();
        return _entries.begin();
    }
    auto end() { return _entries.end(); }
    std::vector<T> Values() {
        std::vector<T> values;
        for (auto& entry : *this)
            values.push_back(entry.value);
        return values;
    }

private:
    std::vector<Entry> _entries;
};

// Places for additional entries that tests register: before or after all names of the enumeration.
template <class Order>
constexpr Order BeforeAll = static_cast<Order>(-1);
template <class Order>
constexpr Order AfterAll = static_cast<Order>(INT_MAX);
