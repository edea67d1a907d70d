#pragma once

#include "Services/Bundles/DataAssetSettings.h"

#include <string>
#include <vector>

// What a graphics chip can do well.
struct DeviceSettings {
    std::string gpuName;
    int32_t frameRate = 0;  // 0: the usual one
    RECORD(DeviceSettings, gpuName, frameRate)
};

// Slower devices draw less often.
struct DeviceQualitySettings : DataAssetSettings<DeviceQualitySettings> {
    static constexpr int32_t DefaultFrameRate = 60;

    std::vector<DeviceSettings> deviceSettings;
    RECORD(DeviceQualitySettings, deviceSettings)

    // Null for a chip that isn't listed; of two entries the first counts.
    const DeviceSettings* GetDeviceSettings(std::string_view gpuName) const;
    DeviceSettings GetGpuSettingsOrDefault(std::string_view gpuName) const;
    static DeviceSettings GetDefaultSettings() { return {{}, DefaultFrameRate}; }
    void Apply() const;  // at the start, once there is a window
};
