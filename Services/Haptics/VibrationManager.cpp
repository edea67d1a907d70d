#include "Services/Haptics/VibrationManager.h"

#include "Services/Preferences/UserKeystore.h"
#include "Utility/Guard.h"

namespace {
constexpr const char* VibrationEnabledKey = "VibrationEnabledKey";
IHapticImplementation* haptic = nullptr;
}  // namespace

void VibrationManager::SetImplementation(IHapticImplementation* implementation) { haptic = implementation; }
bool VibrationManager::Enabled() { return !UserKeystore::HasKey(VibrationEnabledKey) || UserKeystore::GetBool(VibrationEnabledKey); }
void VibrationManager::SetEnabled(bool enabled) { UserKeystore::AddBool(VibrationEnabledKey, enabled); }

void VibrationManager::Vibrate() {
    if (haptic && Enabled())
        Guard("haptics", [] { haptic->Play(HapticType::MediumImpact); });
}
