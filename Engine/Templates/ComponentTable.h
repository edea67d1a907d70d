#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Utility/Event.h"
#include "Utility/Record.h"

#include <algorithm>
#include <string_view>
#include <vector>

// Tells templates what they may set and call on a component. Each component registers itself at the start of its .cpp file, outside any
// namespace:
//
//     COMPONENT(AlertPopup, Popup, title, message, okButton, OnOkClicked)
//
// The arguments are the class, its base class, and the fields, references, events and functions that templates can use. These members may
// be private.

struct ComponentMember {
    enum class Kind : uint8_t { Value, Reference, References, Event, Operation };

    std::string_view name;
    Kind kind;
    const ValueType* type = nullptr;                                     // only for Value
    void* (*address)(Component& component) = nullptr;                    // only for Value and Event
    // Sets a reference to this object, or adds it to a list of references. Returns false if the object lacks the right component.
    bool (*refer)(Component& component, SceneObject& object) = nullptr;
    void (*call)(Component& component) = nullptr;
};

struct ComponentTable {
    std::string_view name, base;
    Component* (*make)();  // returns null for an abstract class
    bool (*is)(Component& component);
    const ComponentMember* members;
    size_t count;

    const ComponentMember* FindMember(std::string_view name) const;  // also searches the base classes
    static const ComponentTable* FindOn(Component& component, std::string_view name);
    static const ComponentTable* Find(std::string_view name);
    static std::vector<std::string_view> Names();
    static bool Register(const ComponentTable& table);
};

namespace detail {
template <size_t Size>
struct FixedText {
    constexpr FixedText(const char (&text)[Size]) { std::copy_n(text, Size, letters); }
    constexpr operator std::string_view() const { return {letters, Size - 1}; }
    char letters[Size];
};

template <FixedText Name, auto Pointer>
struct Member {};

template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {};

template <class T>
struct IsRefList : std::false_type {};
template <class T>
struct IsRefList<std::vector<Ref<T>>> : std::true_type {};

// Sets a reference to an object, or to the component of type T on it. Returns false if the object has no such component.
template <class T>
bool SetReference(Ref<T>& ref, SceneObject& object) {
    if constexpr (std::is_same_v<T, SceneObject>)
        ref = object;
    else
        ref = object.Find<T>();
    return static_cast<bool>(ref);
}

// Describes a member that template files, such as the file of a popup, use by its name. `Class` is the component that registers it. `Owner`
// is the class that declares it: either `Class` or one of its base classes.
template <class Class, FixedText Name, class Owner, class Type, Type Owner::*Pointer>
constexpr ComponentMember DescribeMember() {
    using Kind = ComponentMember::Kind;
    if constexpr (std::is_function_v<Type>) {
        return {.name = Name, .kind = Kind::Operation, .call = [](Component& component) { (static_cast<Class&>(component).*Pointer)(); }};
    } else {
        constexpr auto address = [](Component& component) -> void* { return &(static_cast<Class&>(component).*Pointer); };
        if constexpr (std::is_same_v<Type, Event<>>)
            return {.name = Name, .kind = Kind::Event, .address = address};
        else if constexpr (IsRef<Type>::value)
            return {.name = Name, .kind = Kind::Reference, .refer = [](Component& component, SceneObject& object) {
                        return SetReference(static_cast<Class&>(component).*Pointer, object);
                    }};
        else if constexpr (IsRefList<Type>::value)
            return {.name = Name, .kind = Kind::References, .refer = [](Component& component, SceneObject& object) {
                        return SetReference((static_cast<Class&>(component).*Pointer).emplace_back(), object);
                    }};
        else
            return {.name = Name, .kind = Kind::Value, .type = TypeOf<Type>(), .address = address};
    }
}

template <class Class, FixedText Name, auto Pointer>
struct MemberRow;
template <class Class, FixedText Name, class Owner, class Type, Type Owner::*Pointer>
struct MemberRow<Class, Name, Pointer> {
    static constexpr ComponentMember row = DescribeMember<Class, Name, Owner, Type, Pointer>();
};

template <class Class, FixedText Name, FixedText Base, class... Members>
struct ComponentRegistration;
template <class Class, FixedText Name, FixedText Base, FixedText... Names, auto... Pointers>
struct ComponentRegistration<Class, Name, Base, Member<Names, Pointers>...> {
    static constexpr ComponentMember members[] = {MemberRow<Class, Names, Pointers>::row..., {}};
    static Component* Make() {
        if constexpr (std::is_abstract_v<Class>)
            return nullptr;
        else
            return new Class();
    }
    static bool Is(Component& component) { return dynamic_cast<Class*>(&component); }
    static constexpr ComponentTable table = {Name, Base, &Make, &Is, members, sizeof...(Names)};
    static inline const bool isRegistered = ComponentTable::Register(table);
};
}  // namespace detail

#define COMPONENT_PARENS ()
#define COMPONENT_EXPAND(...) COMPONENT_EXPAND_3(COMPONENT_EXPAND_3(COMPONENT_EXPAND_3(COMPONENT_EXPAND_3(__VA_ARGS__))))
#define COMPONENT_EXPAND_3(...) COMPONENT_EXPAND_2(COMPONENT_EXPAND_2(COMPONENT_EXPAND_2(COMPONENT_EXPAND_2(__VA_ARGS__))))
#define COMPONENT_EXPAND_2(...) COMPONENT_EXPAND_1(COMPONENT_EXPAND_1(COMPONENT_EXPAND_1(COMPONENT_EXPAND_1(__VA_ARGS__))))
#define COMPONENT_EXPAND_1(...) __VA_ARGS__
#define COMPONENT_MEMBERS(Class, name, ...) \
    , detail::Member<#name, &Class::name> __VA_OPT__(COMPONENT_AGAIN COMPONENT_PARENS(Class, __VA_ARGS__))
#define COMPONENT_AGAIN() COMPONENT_MEMBERS

// An explicit template instantiation may access private members, so the class needs neither a friend nor a macro for this.
#define COMPONENT(Class, Base, ...) \
    template struct detail::ComponentRegistration<Class, #Class, #Base __VA_OPT__(COMPONENT_EXPAND(COMPONENT_MEMBERS(Class, __VA_ARGS__)))>;
