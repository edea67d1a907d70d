#pragma once

#include "Services/Bundles/DataAssetSettings.h"

#include <string>
#include <vector>

// Settings for devices with this graphics chip.
struct DeviceSettings {
    std::string gpuName;
    int32_t frameRate = 0;  // frames per second; 0 for the default
    RECORD(DeviceSettings, gpuName, frameRate)
};

// Frame rates by graphics chip, so that slower devices draw fewer frames.
struct DeviceQualitySettings : DataAssetSettings<DeviceQualitySettings> {
    static constexpr int32_t DefaultFrameRate = 60;

    std::vector<DeviceSettings> deviceSettings;
    RECORD(DeviceQualitySettings, deviceSettings)

    // Returns null if the chip isn't listed. If it is listed twice, the first entry counts.
    const DeviceSettings* GetDeviceSettings(std::string_view gpuName) const;
    DeviceSettings GetGpuSettingsOrDefault(std::string_view gpuName) const;
    static DeviceSettings GetDefaultSettings() { return {{}, DefaultFrameRate}; }
    void Apply() const;  // sets the frame rate; call it once the window exists
};
