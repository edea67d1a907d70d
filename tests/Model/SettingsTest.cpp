#include "Settings/AnimationSettings.h"
#include "Settings/DeviceQualitySettings.h"

#include <gtest/gtest.h>

TEST(DeviceQualitySettings, TheFirstOfTwoEntriesCounts) {
    DeviceQualitySettings settings;
    settings.deviceSettings = {{"Slow 1", 30}, {"Slow 1", 45}, {"Fast", 120}};
    for (auto [gpu, rate] : {std::pair{"Slow 1", 30}, {"Fast", 120}, {"slow 1", 60}, {"", 60}})
        EXPECT_EQ(settings.GetGpuSettingsOrDefault(gpu).frameRate, rate) << gpu;
}

TEST(AnimationSettings, AFlightTakesNeitherTooLongNorTooShort) {
    AnimationSettings settings;
    for (auto [distance, seconds] : {std::pair{100.0f, 0.6f}, {1400.0f, 0.7f}, {10000.0f, 0.8f}})
        EXPECT_FLOAT_EQ(settings.CalculatePowerUpFlyingDistanceDuration({0, 0}, {distance, 0}), seconds);
}
