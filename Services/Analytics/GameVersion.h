#pragma once

#include <cstdint>

struct GameVersion {
    static constexpr const char* Text = "1.0";
    static constexpr int32_t Android_BuildNumber = 716, iOS_BuildNumber = 842;
    static int32_t GetBundleVersionCode();
};
