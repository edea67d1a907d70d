#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Small settings and caches that belong to this device and not to the player's saved document.
class UserKeystore {
public:
    static constexpr int64_t UserId = 1;  // the same for all accounts on this device
    static std::string GenerateUserKey(std::string_view key);

    static bool HasKey(std::string_view key);
    static bool GetBool(std::string_view key);  // false if the key doesn't exist
    static int64_t GetLong(std::string_view key);
    static std::string GetString(std::string_view key);
    static void AddBool(std::string_view key, bool value);
    static void AddLong(std::string_view key, int64_t value);
    static void AddString(std::string_view key, std::string value);
    static void DeleteKey(std::string_view key);
};

// A boolean setting with a default value. Caches the stored value.
class SmartBoolUserKeystoreEntry {
public:
    SmartBoolUserKeystoreEntry(std::string_view key, bool defaultValue) : _myKey(key), _defaultValue(defaultValue) {}
    bool GetValue();
    void SetValue(bool newValue);

private:
    std::string _myKey;
    bool _defaultValue;
    int8_t _cached = -1;
};
