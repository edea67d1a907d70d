#pragma once

#include <optional>
#include <string>
#include <string_view>

// What nobody else on this device may read: tokens of the player. On a desktop a file that only its owner can open.
class SecretStore {
public:
    static std::optional<std::string> Find(std::string_view key);
    static void Set(std::string_view key, std::string secret);  // holds at once, and is on the disk soon after
    static void Delete(std::string_view key);                   // throws when it is still on the disk
};
