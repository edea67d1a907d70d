#pragma once

#include <cstdint>

struct GameVersion {
    static constexpr const char* Text = "1.0";
    static constexpr int32_t Android_BuildNumber = 716, iOS_BuildNumber = 842;
    static int32_t GetBundleVersionCode();  // returns the build number on phones, and 0 on desktops, which have none

    // Returns whether this game is older than the version with the given build number. Returns false on desktops, which have no build
    // number.
    static bool IsOlderThan(int32_t buildNumber, int32_t ownBuildNumber = GetBundleVersionCode()) {
        return ownBuildNumber > 0 && ownBuildNumber < buildNumber;
    }
};
