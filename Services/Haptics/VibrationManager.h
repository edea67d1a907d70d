#pragma once

#include <cstdint>

enum class HapticType : int32_t { None, Selection, LightImpact, MediumImpact, HeavyImpact, Success, Warning, Failure, Rigid, Soft, Custom };

// What the device's motor can do. A desktop has none.
class IHapticImplementation {
public:
    virtual ~IHapticImplementation() = default;
    virtual void Play(HapticType type) = 0;
};

// A short tick at touches and gifts, unless the player switched it off.
class VibrationManager {
public:
    static void SetImplementation(IHapticImplementation* implementation);
    static bool Enabled();
    static void SetEnabled(bool enabled);
    static void Vibrate();
};
