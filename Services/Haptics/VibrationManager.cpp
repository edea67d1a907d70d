#include "Services/Haptics/VibrationManager.h"

#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Preferences/UserKeystore.h"
#include "Utility/Guard.h"

namespace {
constexpr const char* VibrationEnabledKey = "VibrationEnabledKey";
IHapticImplementation* haptic = nullptr;

// On Android vibration is off until the player switches it on.
#if defined(__ANDROID__)
constexpr bool isEnabledByDefault = false;
#else
constexpr bool isEnabledByDefault = true;
#endif
}  // namespace

void VibrationManager::SetImplementation(IHapticImplementation* implementation) { haptic = implementation; }
bool VibrationManager::IsAvailable() { return haptic; }

bool VibrationManager::Enabled() {
    return UserKeystore::HasKey(VibrationEnabledKey) ? UserKeystore::GetBool(VibrationEnabledKey) : isEnabledByDefault;
}

void VibrationManager::SetEnabled(bool enabled) {
    UserKeystore::AddBool(VibrationEnabledKey, enabled);
    AnalyticsTracker::LogEvent("VibrationToggle", {{"enabled", enabled}});
}

void VibrationManager::Vibrate() {
    if (haptic && Enabled())
        Guard("haptics", [] { haptic->Play(HapticType::MediumImpact); });
}
