#pragma once

#include <string>
#include <string_view>

// The key with which the player's devices prove at a server where friends meet that they may log in as this player. The private key never
// leaves the device, so the owner of one server can't log in as the player at another one. A device that was copied from another one has the
// same key.
class PlayersKey {
public:
    static constexpr std::string_view SecretName = "PlayersKey";  // in SecretStore

    // Loads the key of this device, or creates it. Throws if it can't be read. Call this before a login.
    static void Open(bool hasPlayed);  // hasPlayed: the device has already logged in as the player, so the game may be older than its key

    // False if there is no key, because this device can't store one. The login then works as in versions of the game without keys.
    static bool HasKey() { return !_key.empty(); }
    // Whether the player's other devices may have keys of their own, because the player had this game before there were keys. False half a
    // year after this device has created its key: the owner of another server could pretend to be such a device.
    static bool HaveOthersOwnKeys() { return _haveOthersOwnKeys; }
    static std::string PublicKey();
    static std::string Sign(std::string_view text);

private:
    static inline std::string _key;
    static inline bool _haveOthersOwnKeys = false;
};
