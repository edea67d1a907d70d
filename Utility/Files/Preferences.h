#pragma once

#include "Utility/Files/DiskTrouble.h"

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

// Stores small values by key on this device, each in a file of its own in the data folder. A new value can be read at once, and a
// background thread writes it to the disk, in the order of the changes. A failed write is reported and tried again with the next change
// or flush. Not for secrets: the files are plain text. Thread-safe.
class Preferences {
public:
    static bool HasKey(std::string_view key);
    static int64_t GetInt(std::string_view key);  // 0 if the key is missing or isn't a number
    static double GetFloat(std::string_view key);
    static std::string GetString(std::string_view key);

    static void SetInt(std::string_view key, int64_t value);
    static void SetFloat(std::string_view key, double value);
    static void SetString(std::string_view key, std::string value);
    static void DeleteKey(std::string_view key);
    static void DeleteAll(std::initializer_list<std::string_view> except);

    // Waits until all changes are on the disk. Returns false if a value can't be
    // written. Call it when the game goes to the background or ends.
    static bool Flush();
    // Flushes, then forgets all cached values, so that they are read from the disk again as after a restart.
    static void Reload();
    // Returns why the newest value of the key isn't on the disk: None if the value is there, nothing while it still waits to be written.
    static std::optional<DiskTrouble> FindTrouble(std::string_view key);

    // If true, Preferences and SaveGameFile write only inside Flush(), without a background thread, so that a run can be repeated
    // exactly. Set it before anything is stored.
    static inline bool OnlyFlushWrites = false;
    // Only with OnlyFlushWrites: simulates that the game is killed. Writes the next
    // `written` values and drops all other changes. Call Reload() afterwards.
    static void SimulateKill(size_t written);
};
