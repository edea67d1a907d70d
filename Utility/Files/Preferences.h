#pragma once

#include "Utility/Files/DiskTrouble.h"

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

// The device's own store of values by key, one file a key below the data folder. A new value holds at once; a thread
// of its own brings it to the disk right after, in the order of the changes. What can't be written is reported and
// tried again with the next change or flush. Never for secrets. Safe from any thread.
class Preferences {
public:
    static bool HasKey(std::string_view key);
    static int64_t GetInt(std::string_view key);  // 0 when there is none, or no number
    static double GetFloat(std::string_view key);
    static std::string GetString(std::string_view key);

    static void SetInt(std::string_view key, int64_t value);
    static void SetFloat(std::string_view key, double value);
    static void SetString(std::string_view key, std::string value);
    static void DeleteKey(std::string_view key);
    static void DeleteAll(std::initializer_list<std::string_view> except);

    // Returns when everything is on the disk, or false when something can't be written. For the way to the
    // background and out of the game.
    static bool Flush();
    // Flushes and reads everything anew, as the next start would.
    static void Reload();
    // What keeps the newest value of this key from the disk. Nothing while that is still being tried.
    static std::optional<DiskTrouble> FindTrouble(std::string_view key);

    // No thread writes, here nor for SaveGameFile, but whoever flushes: for runs that must repeat exactly. Set before anything else.
    static inline bool OnlyFlushWrites = false;
    // Then: only so many values still come to the disk, since the game is killed. Reload afterwards.
    static void Lose(size_t written);
};
