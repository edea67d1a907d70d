#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <type_traits>

// Remembers one life: {slot, generation} in a table of all living things. Copied like a number and safe to ask
// long after the thing itself has gone.
struct Life {
    uint32_t slot = 0;
    uint32_t generation = 0;

    bool IsOver() const;
    bool operator==(const Life&) const = default;
};

// Base of everything that others hold by Ref or that owns callbacks. Never copied: a copy would be another life.
class Living {
public:
    Living();
    Living(const Living&) = delete;
    Living& operator=(const Living&) = delete;

    Life GetLife() const { return _life; }
    bool IsAlive() const { return !_life.IsOver(); }

protected:
    ~Living() { EndLife(); }

    // From here on every Ref is empty and every callback of this owner does nothing. May be called twice.
    void EndLife();

private:
    Life _life;
};

// Lives as long as the program: the owner of callbacks that belong to nobody in particular.
Living& Everybody();

// Thrown by the use of an empty Ref: what was referred to has gone.
class GoneError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

[[noreturn]] void ThrowGone();

// Refers to something that others own. Empty once that is destroyed; using an empty one throws GoneError.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T& target) : _target(&target), _life(target.GetLife()) {}
    Ref(T* target) {
        if (target)
            *this = Ref(*target);
    }
    // An interface of something living, which need not be living itself.
    Ref(T* target, Life life) : _target(target), _life(life) {}
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : _target(other.Find()),
                               _life(other.GetLife()) {}

    explicit operator bool() const { return Find() != nullptr; }
    // The target, or null when there is none any more. For a test and use at once, never to be kept.
    T* Find() const { return _target && !_life.IsOver() ? _target : nullptr; }
    T& operator*() const {
        if (!Find())
            ThrowGone();
        return *_target;
    }
    T* operator->() const { return &**this; }
    Life GetLife() const { return _life; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Find() == b.Find(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Find() == b; }

private:
    T* _target = nullptr;
    Life _life;
};
