#pragma once

#include <cstdint>

struct GameVersion {
    static constexpr const char* Text = "1.0";
    static constexpr int32_t Android_BuildNumber = 716, iOS_BuildNumber = 842;
    static int32_t GetBundleVersionCode();  // returns the build number on phones, and 0 on desktops, which have none

    // Returns whether a game with this build number is older than another version. A game without a number never is, because it can't know.
    static bool IsOlderThan(int32_t buildNumber, int32_t ownBuildNumber = GetBundleVersionCode()) {
        return ownBuildNumber > 0 && ownBuildNumber < buildNumber;
    }
};
