#pragma once

#include <cstdint>
#include <string_view>

// The id that the player has on the server, stored on this device. If the stored value is damaged, the id comes from the cached login.
class UserIdManager {
public:
    static constexpr std::string_view KServerUserIdKey = "ServerUserIdKey", FriendsServerKey = "ServerUserIdAwayKey";
    // The name of the preference that stores the id: KServerUserIdKey for the device's own server, FriendsServerKey for a friend's
    // server. The player has a different id on each of these servers, because each device's own server may give the id 1 to its
    // player.
    static inline std::string_view Key = KServerUserIdKey;

    static bool UsesFriendsServer() { return Key == FriendsServerKey; }  // whether the game uses a friend's server
    static bool HasUserId();
    static bool HasIdOfThisServer();  // if false, UserId() is an id from another server
    static int64_t UserId();  // 0 if there is no id yet; throws if the id can't be read
    static void SetUserId(int64_t userId);
};
