#pragma once

#include "Utility/RecordTypes.h"

// Owns a record whose exact class is chosen by its kind, and copies it as that class: so lists of different kinds are
// copied like any other value. T has a virtual Clone().
template <class T>
class Held {
public:
    Held() = default;
    Held(std::unique_ptr<T> held) : _held(std::move(held)) {}
    Held(const Held& other) : _held(other ? other->Clone() : nullptr) {}
    Held(Held&&) noexcept = default;
    Held& operator=(Held other) {
        _held = std::move(other._held);
        return *this;
    }

    explicit operator bool() const { return _held != nullptr; }
    T& operator*() const { return *_held; }
    T* operator->() const { return _held.get(); }
    T* get() const { return _held.get(); }
    void reset(T* held = nullptr) { _held.reset(held); }

private:
    std::unique_ptr<T> _held;
};

template <HasRecordKinds T>
struct ValueTypeOf<Held<T>> : detail::KindsType<Held<T>, T> {};
