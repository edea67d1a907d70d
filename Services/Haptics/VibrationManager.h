#pragma once

#include <cstdint>

enum class HapticType : int32_t { None, Selection, LightImpact, MediumImpact, HeavyImpact, Success, Warning, Failure, Rigid, Soft, Custom };

// The vibration motor of the device. A desktop has none.
class IHapticImplementation {
public:
    virtual ~IHapticImplementation() = default;
    virtual void Play(HapticType type) = 0;
};

// Vibrates briefly when the player touches a button or gets a reward, unless the player has switched it off.
class VibrationManager {
public:
    static void SetImplementation(IHapticImplementation* implementation);
    static bool IsAvailable();
    static bool Enabled();
    static void SetEnabled(bool enabled);
    static void Vibrate();
};
