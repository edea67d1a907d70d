#pragma once

#include "Utility/Trackable.h"

#include <concepts>
#include <new>
#include <type_traits>
#include <utility>

// A function with an owner, usually `{*this, [this] { … }}` or `{*this, &LevelScreen::OnOk}`.
// Calling it does nothing once the owner has been destroyed. It stores up to 48 bytes of captures
// inside itself and never allocates memory. A lambda without captures needs no owner.
template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class Owner, class F>
        requires(std::derived_from<Owner, Trackable> && !std::is_member_function_pointer_v<F>)
    Callback(Owner& owner, F function) : _owner(static_cast<const Trackable&>(owner).GetLife()) {
        Store(std::move(function));
    }

    template <class Owner, class Class, class... Taken>
        requires(std::derived_from<Owner, Trackable> && std::derived_from<Owner, Class>)
    Callback(Owner& owner, void (Class::*method)(Taken...)) : _owner(static_cast<const Trackable&>(owner).GetLife()) {
        Store([object = static_cast<Class*>(&owner), method](Args... args) {
            if constexpr (sizeof...(Taken) == 0)
                (object->*method)();
            else
                (object->*method)(std::forward<Args>(args)...);
        });
    }

    template <class F>
        requires(std::is_empty_v<F> && !std::is_same_v<F, Callback>)
    Callback(F function) {
        Store(std::move(function));
    }

    Callback(Callback&& other) noexcept { MoveFrom(other); }
    Callback& operator=(Callback&& other) noexcept {
        if (this != &other) {
            Destroy();
            MoveFrom(other);
        }
        return *this;
    }
    ~Callback() { Destroy(); }

    void operator()(Args... args) {
        if (*this)
            _kind->call(_storage, std::forward<Args>(args)...);
    }

    // Returns whether a call would do something: there is a function, and its owner still exists.
    explicit operator bool() const { return _kind && (_owner.slot == 0 || !_owner.IsOver()); }
    bool BelongsTo(const Trackable& owner) const { return _owner == owner.GetLife(); }

private:
    // The functions for the stored type.
    struct Kind {
        void (*call)(void*, Args...);
        void (*move)(void* from, void* to);  // moves the function and destroys the original
        void (*destroy)(void*);
    };

    template <class F>
    void Store(F function) {
        static_assert(sizeof(F) <= sizeof _storage, "a callback holds 48 bytes: keep a Ref to what holds the rest");
        static_assert(std::is_nothrow_move_constructible_v<F>);
        static constexpr Kind kind = {
            [](void* held, Args... args) {
                if constexpr (std::is_invocable_v<F&, Args...>)
                    (*static_cast<F*>(held))(std::forward<Args>(args)...);
                else
                    (*static_cast<F*>(held))();
            },
            [](void* from, void* to) {
                new (to) F(std::move(*static_cast<F*>(from)));
                static_cast<F*>(from)->~F();
            },
            [](void* held) { static_cast<F*>(held)->~F(); },
        };
        new (_storage) F(std::move(function));
        _kind = &kind;
    }

    void MoveFrom(Callback& other) {
        _owner = other._owner;
        _kind = std::exchange(other._kind, nullptr);
        if (_kind)
            _kind->move(other._storage, _storage);
    }

    void Destroy() {
        if (!_kind)
            return;
        auto* kind = std::exchange(_kind, nullptr);  // first, because the destructor may use this callback
        kind->destroy(_storage);
    }

    alignas(16) unsigned char _storage[48];
    const Kind* _kind = nullptr;
    Life _owner;
};
