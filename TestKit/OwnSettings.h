#pragma once

#include <utility>

// A copy of some settings that a test can change. The game uses it instead of the real ones as long as this object exists, or until
// it loads a bundle with settings. With the numbers that the test needs, it also passes after designers have tuned the game:
//     OwnSettings<GeneralSettings> general;
//     general->hardLevelMultiplier = 3;
template <class T>
class OwnSettings {
public:
    OwnSettings() : _real(std::exchange(InUse(), T(InUse()))) {}
    ~OwnSettings() { InUse() = std::move(_real); }
    OwnSettings(const OwnSettings&) = delete;
    OwnSettings& operator=(const OwnSettings&) = delete;

    T* operator->() { return &InUse(); }
    T& operator*() { return InUse(); }

private:
    static T& InUse() { return const_cast<T&>(T::Instance()); }

    T _real;
};
