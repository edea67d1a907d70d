#pragma once

#include "Utility/RecordTypes.h"

// A pointer that owns a record of a derived class and copies it with T's virtual
// Clone(). So a list of different records can be copied like any other value.
template <class T>
class ClonePtr {
public:
    ClonePtr() = default;
    ClonePtr(std::unique_ptr<T> held) : _held(std::move(held)) {}
    ClonePtr(const ClonePtr& other) : _held(other ? other->Clone() : nullptr) {}
    ClonePtr(ClonePtr&&) noexcept = default;
    ClonePtr& operator=(ClonePtr other) {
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
struct ValueTypeOf<ClonePtr<T>> : detail::KindsType<ClonePtr<T>, T> {};
