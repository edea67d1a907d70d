/*
 * Reads and writes the device's Preferences under keys that all pass through GenerateUserKey, so
 * reading and writing agree on the name. Booleans are stored as integers, 64-bit numbers as
 * decimal text. SmartBoolUserKeystoreEntry adds a default value and a copy in memory.
 */
#include "Services/Preferences/UserKeystore.h"

#include "Utility/Files/Preferences.h"
#include "Utility/Log.h"

#include <charconv>

// The key "music" becomes "music_1". Changing this form would orphan the values that are already
// stored.
std::string UserKeystore::GenerateUserKey(std::string_view key) { return Compose(key, '_', UserId); }

bool UserKeystore::HasKey(std::string_view key) { return Preferences::HasKey(GenerateUserKey(key)); }
bool UserKeystore::GetBool(std::string_view key) { return Preferences::GetInt(GenerateUserKey(key)) > 0; }
std::string UserKeystore::GetString(std::string_view key) { return Preferences::GetString(GenerateUserKey(key)); }
int64_t UserKeystore::GetLong(std::string_view key) {
    auto text = GetString(key);
    int64_t number = 0;
    // If the text has no leading number or the number doesn't fit, `number` stays 0. "12abc" gives
    // 12.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

void UserKeystore::AddBool(std::string_view key, bool value) { Preferences::SetInt(GenerateUserKey(key), value); }
void UserKeystore::AddLong(std::string_view key, int64_t value) { Preferences::SetString(GenerateUserKey(key), Compose(value)); }
void UserKeystore::AddString(std::string_view key, std::string value) { Preferences::SetString(GenerateUserKey(key), std::move(value)); }
void UserKeystore::DeleteKey(std::string_view key) { Preferences::DeleteKey(GenerateUserKey(key)); }

bool SmartBoolUserKeystoreEntry::GetValue() {
    if (_cached >= 0)
        return _cached > 0;
    // The default isn't cached, so a value that is stored later by another route is still found.
    if (!UserKeystore::HasKey(_myKey))
        return _defaultValue;
    _cached = UserKeystore::GetBool(_myKey);
    return _cached > 0;
}

void SmartBoolUserKeystoreEntry::SetValue(bool newValue) {
    _cached = newValue;
    UserKeystore::AddBool(_myKey, newValue);
}
