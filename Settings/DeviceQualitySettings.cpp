/*
 * Chooses a frame rate by the name of the graphics chip, which must match exactly, and sets it. A
 * chip without an entry gets the default settings.
 */
#include "Settings/DeviceQualitySettings.h"

#include "Engine/Frame/Device.h"
#include "Utility/Log.h"

// Finds the settings for a graphics processor. If there are several, uses the first and logs a warning.
const DeviceSettings* DeviceQualitySettings::GetDeviceSettings(std::string_view gpuName) const {
    // Otherwise an entry with an empty gpuName would match a device that reports no name.
    if (gpuName.empty())
        return nullptr;

    const DeviceSettings* found = nullptr;
    for (auto& settings : deviceSettings) {
        if (settings.gpuName != gpuName)
            continue;
        // The search goes on after the first match only to report duplicates: three entries for a
        // chip give two warnings.
        if (found)
            LogWarning(Compose("two device settings for ", gpuName));
        else
            found = &settings;
    }
    return found;
}

DeviceSettings DeviceQualitySettings::GetGpuSettingsOrDefault(std::string_view gpuName) const {
    auto* settings = GetDeviceSettings(gpuName);
    return settings ? *settings : GetDefaultSettings();
}

void DeviceQualitySettings::Apply() const {
    int32_t rate = GetGpuSettingsOrDefault(Device::Gpu()).frameRate;
    // An entry may leave its rate at 0, so the default is needed here a second time.
    Device::SetFrameRate(rate > 0 ? rate : DefaultFrameRate);
}
