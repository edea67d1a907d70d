#pragma once

#include <utility>

// Lets a test change some settings. While this object exists, the game uses a copy of them, unless it loads a bundle with settings. A test
// that sets the numbers it needs also passes after designers have changed the real ones:
//     OwnSettings<GeneralSettings> general;
//     general->hardLevelMultiplier = 3;
template <class T>
class OwnSettings {
public:
    // Moves the real settings to `_real` and leaves a copy in use, so that pointers to entries of the real lists stay valid.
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
