#pragma once

#include <string>
#include <string_view>

// The private key with which the player logs in to a server where friends meet. It never leaves the device, so the owner of one server
// can't log in as the player at another one. The player's other devices need the same key: copy the whole player's folder.
namespace PlayersKey {
constexpr std::string_view SecretName = "PlayersKey";  // in SecretStore

// Creates the key, unless there is one. Call this before a login. Throws if the player's files can't be read.
void Create();
// Returns an empty text if there is no key, or if it isn't on the disk: after a restart, the player would be a new one.
std::string Find();
// The next player on this device gets another key. Throws if the old one is still on the disk.
void Delete();
}  // namespace PlayersKey
