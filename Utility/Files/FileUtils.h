#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum class FileAccess : uint8_t { Everyone, OwnerOnly };

// Reads and writes files that must not be lost. A name is a path below the given folder. It may come from downloaded data, so a name that
// leads out of the folder is refused. All functions throw on failure, with a message that names the file. Thread-safe.
class FileUtils {
public:
    // The folder of the player's own files.
    static void SetDataFolder(std::string_view folder);
    static std::string DataFolder();
    static std::string GetFilePath(std::string_view fileName);  // a path in the data folder

    // Locks the data folder against other programs that call this, until this program ends or crashes. Waits up to `patience` seconds
    // for another program to release the folder, then returns false.
    static bool LockDataFolder(double patience);

    static std::string Join(std::string_view folder, std::string_view name);
    static bool IsSafeRelativePath(std::string_view name);

    // Replaces the file's content completely or not at all: after an exception or a crash it is either the old or the new text.
    static void WriteToFile(std::string_view folder, std::string_view name, std::string_view text,
                            FileAccess access = FileAccess::Everyone);
    // Returns nothing if the file doesn't exist.
    static std::optional<std::string> ReadFromFile(std::string_view folder, std::string_view name);
    static std::optional<std::string> ReadFromFile(std::string_view fileName) { return ReadFromFile(DataFolder(), fileName); }
    static void DeleteFile(std::string_view folder, std::string_view name);  // does nothing if the file doesn't exist
};
