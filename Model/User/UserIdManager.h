#pragma once

#include <cstdint>
#include <string_view>

// The number by which the server knows whoever plays on this device.
class UserIdManager {
public:
    static constexpr std::string_view KServerUserIdKey = "ServerUserIdKey";

    static bool HasUserId();
    static int64_t UserId();  // 0: none yet
    static void SetUserId(int64_t userId);
};
