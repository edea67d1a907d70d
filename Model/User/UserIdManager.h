#pragma once

#include <cstdint>
#include <string_view>

// The id that the player has on the server, stored on this device. If the stored value is damaged, the id comes from the cached login.
class UserIdManager {
public:
    static constexpr std::string_view KServerUserIdKey = "ServerUserIdKey", FriendsServerKey = "ServerUserIdAwayKey";
    // The preference that contains the id: this one for the device's own server, FriendsServerKey for a friend's server. On its own server,
    // every device may have player 1, so a player needs another id where friends meet.
    static inline std::string_view Key = KServerUserIdKey;

    static bool UsesFriendsServer() { return Key == FriendsServerKey; }  // whether the game uses a friend's server
    static bool HasUserId();
    static bool IsKnownHere();  // if false, UserId() is an id from another server
    static int64_t UserId();  // 0 if there is none yet; throws if it can't be read
    static void SetUserId(int64_t userId);
};
