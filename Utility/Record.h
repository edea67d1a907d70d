#pragma once

#include "Utility/FunctionRef.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class Json;

// Records are plain structs that list their members once in a macro:
//
//     struct Wallet {
//         int64_t coins = 0;
//         std::vector<Item> items;
//         RECORD(Wallet, coins, items)
//     };
//
// With this line, records can be written as JSON (ToJson), read from JSON (FromJson) and compared (SameRecords). A member may be a bool,
// an integer, float, double, std::string, Json, an enumeration, another record or a std::vector of these. Include RecordTypes.h for
// std::optional, std::map, std::shared_ptr and std::unique_ptr.

struct ValueType;
struct RecordTable;

struct RecordMember {
    std::string_view name;
    uint32_t offset = 0;
    const ValueType* type = nullptr;
};

struct RecordTable {
    std::string_view name;
    const void* defaults = nullptr;     // a new record
    std::vector<RecordMember> members;  // those of the base class first; if the last is a Json "*", it keeps unknown names
};

struct EnumName {
    int64_t value;
    std::string_view name;
};
struct EnumNames : std::vector<EnumName> {
    bool hasWrittenNumbers = false;  // see ENUM
};

// Describes how to read, write and compare values of one type. There is one constant for each type, and only Record.cpp uses its content.
struct ValueType {
    enum class Shape : uint8_t { Bool, Integer, Number, Text, Record, List, Map, Maybe, Json, Custom };

    struct ListOperations {
        const ValueType* (*item)();
        size_t (*size)(const void* list);
        void* (*at)(void* list, size_t index);
        void* (*add)(void* list);
        void (*clear)(void* list);
    };
    struct MapOperations {
        const ValueType* (*item)();
        void (*forEach)(const void* map, FunctionRef<void(std::string_view key, const void* value)> visit);
        const void* (*find)(const void* map, std::string_view key);
        void* (*add)(void* map, std::string_view key);  // null if the key doesn't have the right type
        void (*clear)(void* map);
        size_t (*size)(const void* map);
    };
    // A value that may be missing: an optional or a pointer. A pointer to a base
    // class chooses the derived record by its kind (see RecordKinds).
    struct MaybeOperations {
        const ValueType* (*item)(const void* value);  // the type of the contained value
        const void* (*find)(const void* maybe);       // null if there is no value
        void* (*make)(void* maybe, const Json& from, const ValueType*& item);
        void (*clear)(void* maybe);
        std::string_view (*kindMember)() = nullptr;  // the member that contains the kind, which is always written
    };

    // A type that has its own text form, such as a colour "#5E9E3E".
    struct CustomOperations {
        void (*read)(const Json& from, void* value);
        void (*write)(std::string& out, const void* value);
    };

    Shape shape;
    uint8_t size = 0;  // in bytes; only set for integers and floating-point numbers
    bool isSigned = false;
    const EnumNames& (*names)() = nullptr;
    const RecordTable& (*record)() = nullptr;
    const ListOperations* list = nullptr;
    const MapOperations* map = nullptr;
    const MaybeOperations* maybe = nullptr;
    const CustomOperations* custom = nullptr;
};

template <class T>
struct ValueTypeOf;  // specialised for each type that a member may have

template <class T>
constexpr const ValueType* TypeOf() {
    return &ValueTypeOf<T>::value;
}

template <class T>
concept IsRecord = requires { T::Record(); };

template <class T>
concept HasEnumNames = requires(T value) { GetEnumNames(value); };

template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>)
struct ValueTypeOf<T> {
    static constexpr ValueType Make() {
        if constexpr (std::is_same_v<T, bool>)
            return {ValueType::Shape::Bool};
        else if constexpr (std::is_floating_point_v<T>)
            return {ValueType::Shape::Number, sizeof(T), true};
        else if constexpr (HasEnumNames<T>)
            return {ValueType::Shape::Integer, sizeof(T), std::is_signed_v<std::underlying_type_t<T>>,
                    []() -> const EnumNames& { return GetEnumNames(T{}); }};
        else if constexpr (std::is_enum_v<T>)
            static_assert(HasEnumNames<T>, "include the header that defines this enumeration with ENUM");
        else
            return {ValueType::Shape::Integer, sizeof(T), std::is_signed_v<T>};
    }
    static constexpr ValueType value = Make();
};

template <>
struct ValueTypeOf<std::string> {
    static constexpr ValueType value = {ValueType::Shape::Text};
};

template <>
struct ValueTypeOf<Json> {
    static constexpr ValueType value = {ValueType::Shape::Json};
};

template <IsRecord T>
struct ValueTypeOf<T> {
    static constexpr ValueType value = {.shape = ValueType::Shape::Record, .record = &T::Record};
};

template <class T>
struct ValueTypeOf<std::vector<T>> {
    using V = std::vector<T>;
    static_assert(!std::is_same_v<T, bool>, "a list of bools has no entries to point at: use uint8_t");
    static constexpr ValueType::ListOperations operations = {
        &TypeOf<T>,
        [](const void* list) { return static_cast<const V*>(list)->size(); },
        [](void* list, size_t index) -> void* { return &(*static_cast<V*>(list))[index]; },
        [](void* list) -> void* { return &static_cast<V*>(list)->emplace_back(); },
        [](void* list) { static_cast<V*>(list)->clear(); },
    };
    static constexpr ValueType value = {.shape = ValueType::Shape::List, .list = &operations};
};

namespace detail {
void NameMembers(RecordTable& table, std::string_view names, const RecordTable* base);

template <class Record, class... Members>
RecordTable MakeRecordTable(std::string_view name, const RecordTable* base, const Record* defaults, std::string_view names,
                            const Members&... members) {
    RecordTable table{name, defaults, {}};
    table.members = {RecordMember{{},
                                  static_cast<uint32_t>(reinterpret_cast<const char*>(&members) - reinterpret_cast<const char*>(defaults)),
                                  TypeOf<Members>()}...};
    NameMembers(table, names, base);
    return table;
}
}  // namespace detail

#define RECORD_TABLE(Type, base, ...)                               \
    static const RecordTable& Record() {                            \
        static const Type defaults{};                               \
        static const RecordTable table = defaults.DescribeRecord(); \
        return table;                                               \
    }                                                               \
    RecordTable DescribeRecord() const { return detail::MakeRecordTable(#Type, base, this, #__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__); }

#define RECORD(Type, ...) RECORD_TABLE(Type, nullptr, __VA_ARGS__)

// For a record that also has the members of its base class. Only for single inheritance.
#define RECORD_OF_BASE(Type, Base, ...) RECORD_TABLE(Type, &Base::Record(), __VA_ARGS__)

// For a record whose header is included by many files. Write RECORD_IN_SOURCE in the header and
// RECORD_MEMBERS with the list of members in the .cpp file. The header then only needs to declare
// the enumerations that the members use, so a new enumeration value recompiles only a few files.
#define RECORD_IN_SOURCE                \
    static const RecordTable& Record(); \
    RecordTable DescribeRecord() const;
#define RECORD_MEMBERS(Type, ...)                                   \
    const RecordTable& Type::Record() {                             \
        static const Type defaults{};                               \
        static const RecordTable table = defaults.DescribeRecord(); \
        return table;                                               \
    }                                                               \
    RecordTable Type::DescribeRecord() const { return detail::MakeRecordTable(#Type, nullptr, this, #__VA_ARGS__, __VA_ARGS__); }

// Defines an enumeration with names for its values, which are used in analytics and in JSON that people write:
//
//     ENUM(Ease, uint8_t, Linear, InSine, OutSine)
//     ENUM(RewardType, int32_t, None = 0, Coins = 1, Wildcard = 2)
//
// Write the numbers if they are saved or sent anywhere. Otherwise a new value in the middle would change the meaning of all later ones in
// every saved game. If one value has a number, all must have one.
#define ENUM(Enum, Number, ...)                                                                                                \
    static_assert(detail::HasAllNumbersOrNone(#__VA_ARGS__), "write the numbers of all values of " #Enum ", or none of them"); \
    enum class Enum : Number { __VA_ARGS__ };                                                                                  \
    inline const EnumNames& GetEnumNames(Enum) {                                                                               \
        static const EnumNames names = detail::ReadEnumNames(#__VA_ARGS__);                                                    \
        return names;                                                                                                          \
    }

namespace detail {
EnumNames ReadEnumNames(std::string_view list);
std::string_view FindEnumName(const EnumNames& names, int64_t value);

constexpr bool HasAllNumbersOrNone(std::string_view list) {
    int values = 1, numbers = 0;
    for (char letter : list) {
        if (letter == ',')
            ++values;
        if (letter == '=')
            ++numbers;
    }
    return numbers == 0 || numbers == values;
}
}  // namespace detail

// Returns the name of the value, or an empty text if it has none.
template <HasEnumNames Enum>
std::string_view NameOf(Enum value) {
    return detail::FindEnumName(GetEnumNames(value), static_cast<int64_t>(value));
}

struct JsonWriting {
    bool omitDefaults = false;  // skip members that have the same value as in a new record
    // Skip members that are 0, false or empty, if this is also their default. All others are written, even if they have their default
    // value. So a default other than 0 can change later without changing saved data.
    bool omitZeros = false;
    bool omitNull = false;   // skip missing values
    bool enumNames = false;  // write the names of enumeration values instead of numbers, so that people can read them
    bool indented = false;
};

struct JsonReading {
    bool anyCase = false;        // ignore upper and lower case in the names of members
    bool refuseUnknown = false;  // throw if a name is unknown; for files that people write
};

void WriteValue(std::string& out, const void* value, const ValueType& type, const JsonWriting& how = {}, int indent = 0);

// Reads a value. Members that are missing in the JSON keep their values, and unknown names are skipped. If a value doesn't fit, throws a
// JsonError with the path of the member. The record may then be partly changed.
void ReadValue(const Json& json, void* value, const ValueType& type, const JsonReading& how = {});

bool EqualValues(const void* a, const void* b, const ValueType& type);

template <class T>
std::string ToJson(const T& value, const JsonWriting& how = {}) {
    std::string out;
    WriteValue(out, &value, *TypeOf<T>(), how);
    return out;
}

template <class T>
void FromJson(const Json& json, T& value, const JsonReading& how = {}) {
    ReadValue(json, &value, *TypeOf<T>(), how);
}

void ReadText(std::string_view text, void* value, const ValueType& type, const JsonReading& how);

template <class T>
T FromJson(std::string_view text, const JsonReading& how = {}) {
    T value{};
    ReadText(text, &value, *TypeOf<T>(), how);
    return value;
}

template <IsRecord T>
bool SameRecords(const T& a, const T& b) {
    return EqualValues(&a, &b, *TypeOf<T>());
}
