#pragma once

#include <cstdint>
#include <string_view>

// The number by which the server knows whoever plays on this device. When it is damaged, the last login still tells it.
class UserIdManager {
public:
    static constexpr std::string_view KServerUserIdKey = "ServerUserIdKey";

    static bool HasUserId();
    static int64_t UserId();  // 0: none yet. Throws when the device doesn't say
    static void SetUserId(int64_t userId);
};
