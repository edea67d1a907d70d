#pragma once

#include <optional>
#include <string>
#include <string_view>

// Stores tokens of the player so that other users of this device can't read them. On a desktop they are files
// that only their owner can open.
class SecretStore {
public:
    static std::optional<std::string> Find(std::string_view key);
    static void Set(std::string_view key, std::string secret);  // available at once; written to the disk soon after
    // Waits until the last change of the secret is on the disk. Returns false if it can't be written.
    static bool EnsureWritten(std::string_view key);
    static void Delete(std::string_view key);  // throws if the file couldn't be deleted
};
