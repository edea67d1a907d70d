#pragma once

#include "Utility/List.h"
#include "Utility/Record.h"

#include <charconv>
#include <map>
#include <memory>
#include <optional>

// Lets members of records (see Record.h) be optional values, pointers, maps, and lists
// of records of different kinds. Include it only where a record needs them.

namespace detail {
// For std::optional and for pointers, which have the same interface here.
template <class Maybe, class T>
struct MaybeType {
    static constexpr ValueType::MaybeOperations operations = {
        [](const void*) { return TypeOf<T>(); },
        [](const void* maybe) -> const void* {
            auto& held = *static_cast<const Maybe*>(maybe);
            return held ? &*held : nullptr;
        },
        [](void* maybe, const Json&, const ValueType*&) -> void* {
            auto& held = *static_cast<Maybe*>(maybe);
            if constexpr (requires { held.emplace(); })
                held.emplace();
            else
                held = Maybe(new T());
            return &*held;
        },
        [](void* maybe) { static_cast<Maybe*>(maybe)->reset(); },
    };
    static constexpr ValueType value = {.shape = ValueType::Shape::Maybe, .maybe = &operations};
};
}  // namespace detail

// Lists the derived records that a pointer to their base class can point at. A member of the base class contains the number of the kind:
//
//     struct TableElementSettings {
//         TableElementType ElementType = …;
//         virtual ~TableElementSettings() = default;
//         static const RecordKinds& Kinds();   // {"ElementType", {RecordKind::Of<CardSettings>(1), …}}
//     };
struct RecordKind {
    int64_t number = 0;
    const ValueType* type = nullptr;
    void* (*make)() = nullptr;  // returns a new record; with single inheritance its address is also that of its base class

    template <class T>
    static RecordKind Of(int64_t number) {
        return {number, TypeOf<T>(), []() -> void* { return new T(); }};
    }
};

struct RecordKinds {
    std::string_view member;
    std::vector<RecordKind> kinds;

    // Return the kind of a record. If the JSON doesn't contain the number, the base
    // class's default counts. Throw JsonError if no kind has the number.
    const RecordKind& Find(const Json& record, const RecordTable& base) const;
    const RecordKind& Find(const void* record, const RecordTable& base) const;
};

template <class T>
concept HasRecordKinds = requires { T::Kinds(); };

namespace detail {
template <class Pointer, class T>
struct KindsType {
    static constexpr ValueType::MaybeOperations operations = {
        [](const void* held) { return T::Kinds().Find(held, T::Record()).type; },
        [](const void* maybe) -> const void* { return static_cast<const Pointer*>(maybe)->get(); },
        [](void* maybe, const Json& from, const ValueType*& item) -> void* {
            auto& kind = T::Kinds().Find(from, T::Record());
            auto* made = kind.make();
            static_cast<Pointer*>(maybe)->reset(static_cast<T*>(made));
            item = kind.type;
            return made;
        },
        [](void* maybe) { static_cast<Pointer*>(maybe)->reset(); },
        [] { return T::Kinds().member; },
    };
    static constexpr ValueType value = {.shape = ValueType::Shape::Maybe, .maybe = &operations};
};
}  // namespace detail

template <class T>
struct ValueTypeOf<std::optional<T>> : detail::MaybeType<std::optional<T>, T> {};
template <class T>
struct ValueTypeOf<std::shared_ptr<T>> : detail::MaybeType<std::shared_ptr<T>, T> {};
template <class T>
struct ValueTypeOf<std::unique_ptr<T>> : detail::MaybeType<std::unique_ptr<T>, T> {};
template <HasRecordKinds T>
struct ValueTypeOf<std::shared_ptr<T>> : detail::KindsType<std::shared_ptr<T>, T> {};
template <HasRecordKinds T>
struct ValueTypeOf<std::unique_ptr<T>> : detail::KindsType<std::unique_ptr<T>, T> {};

template <class T, size_t Inside>
struct ValueTypeOf<List<T, Inside>> {
    using L = List<T, Inside>;
    static constexpr ValueType::ListOperations operations = {
        &TypeOf<T>,
        [](const void* list) { return static_cast<const L*>(list)->size(); },
        [](void* list, size_t index) -> void* { return &(*static_cast<L*>(list))[index]; },
        [](void* list) -> void* { return &static_cast<L*>(list)->emplace_back(); },
        [](void* list) { static_cast<L*>(list)->clear(); },
    };
    static constexpr ValueType value = {.shape = ValueType::Shape::List, .list = &operations};
};

template <class Key, class T>
struct ValueTypeOf<std::map<Key, T>> {
    using M = std::map<Key, T>;
    static_assert(std::is_same_v<Key, std::string> || std::is_integral_v<Key> || std::is_enum_v<Key>);

    static bool ReadKey(std::string_view text, Key& key) {
        if constexpr (std::is_same_v<Key, std::string>) {
            key = text;
            return true;
        } else {
            int64_t number = 0;
            auto result = std::from_chars(text.data(), text.data() + text.size(), number);
            key = static_cast<Key>(number);
            return result.ec == std::errc() && result.ptr == text.data() + text.size() && static_cast<int64_t>(key) == number;
        }
    }

    static constexpr ValueType::MapOperations operations = {
        &TypeOf<T>,
        [](const void* map, FunctionRef<void(std::string_view, const void*)> visit) {
            for (auto& [key, value] : *static_cast<const M*>(map)) {
                if constexpr (std::is_same_v<Key, std::string>)
                    visit(key, &value);
                else
                    visit(std::to_string(static_cast<int64_t>(key)), &value);
            }
        },
        [](const void* map, std::string_view text) -> const void* {
            Key key{};
            if (!ReadKey(text, key))
                return nullptr;
            auto found = static_cast<const M*>(map)->find(key);
            return found == static_cast<const M*>(map)->end() ? nullptr : &found->second;
        },
        [](void* map, std::string_view text) -> void* {
            Key key{};
            return ReadKey(text, key) ? &(*static_cast<M*>(map))[key] : nullptr;
        },
        [](void* map) { static_cast<M*>(map)->clear(); },
        [](const void* map) { return static_cast<const M*>(map)->size(); },
    };
    static constexpr ValueType value = {.shape = ValueType::Shape::Map, .map = &operations};
};
