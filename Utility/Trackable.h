#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <type_traits>

// Identifies one Trackable object by its slot in a global table and the generation of that slot. Can be copied freely, and IsOver() works
// even long after the object has been destroyed.
struct Life {
    uint32_t slot = 0;
    uint32_t generation = 0;

    bool IsOver() const;
    bool operator==(const Life&) const = default;
};

// Base class of all objects that a Ref can point at or that can own callbacks.
// It can't be copied, because each object has its own identity.
class Trackable {
public:
    Trackable();
    Trackable(const Trackable&) = delete;
    Trackable& operator=(const Trackable&) = delete;

    Life GetLife() const { return _life; }
    bool IsAlive() const { return !_life.IsOver(); }

protected:
    ~Trackable() { EndLife(); }

    // Makes every Ref to this object empty and disables its callbacks, before the memory is freed. Calling it again does nothing.
    void EndLife();

private:
    Life _life;
};

// An owner that is never destroyed, for callbacks that belong to no particular object.
Trackable& PermanentOwner();

// Thrown when an empty Ref is used, usually because its object has been destroyed.
class EmptyRefError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

[[noreturn]] void ThrowEmptyRef();

// A pointer that doesn't own its object and becomes empty when the object is destroyed. Using an empty Ref throws EmptyRefError.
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
    // For an interface that isn't derived from Trackable itself: `life` belongs to the object that implements the interface.
    Ref(T* target, Life life) : _target(target), _life(life) {}
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : _target(other.Find()),
                               _life(other.GetLife()) {}

    explicit operator bool() const { return Find() != nullptr; }
    // Returns the object, or null if it has been destroyed. Use the pointer at once and don't store it.
    T* Find() const { return _target && !_life.IsOver() ? _target : nullptr; }
    T& operator*() const {
        if (!Find())
            ThrowEmptyRef();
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
