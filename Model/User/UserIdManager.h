#pragma once

#include <cstdint>
#include <string_view>

// The number by which the server knows whoever plays on this device. When it is damaged, the last login still tells it.
class UserIdManager {
public:
    static constexpr std::string_view KServerUserIdKey = "ServerUserIdKey", AwayKey = "ServerUserIdAwayKey";
    // At the device's own server everybody may be player 1, so the player may have another number where friends meet.
    static inline std::string_view Key = KServerUserIdKey;

    static bool IsAway() { return Key == AwayKey; }  // where friends meet
    static bool HasUserId();
    static bool IsKnownHere();  // otherwise the number is one from another server
    static int64_t UserId();  // 0: none yet. Throws when the device doesn't say
    static void SetUserId(int64_t userId);
};
