#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum class FileAccess : uint8_t { Everyone, OwnerOnly };

// Files that must not be lost. A name is a path below its folder and may come from data: one that leads out of the
// folder is refused. Failures throw and say what could not be done, and to which file. Safe from any thread.
class FileUtils {
public:
    // Where the player's own things lie.
    static void SetDataFolder(std::string_view folder);
    static std::string DataFolder();
    static std::string GetFilePath(std::string_view fileName);  // below the data folder

    // Keeps other programs that ask so from the data folder until this one ends, however it ends. False when another has it
    // and still has it after so many seconds.
    static bool HoldDataFolder(double patience);

    static std::string Join(std::string_view folder, std::string_view name);
    static bool StaysInside(std::string_view name);

    // Afterwards the file holds either all of the text or, when this throws or the device dies, what it held before.
    static void WriteToFile(std::string_view folder, std::string_view name, std::string_view text,
                            FileAccess access = FileAccess::Everyone);
    // Nothing when there is no such file.
    static std::optional<std::string> ReadFromFile(std::string_view folder, std::string_view name);
    static std::optional<std::string> ReadFromFile(std::string_view fileName) { return ReadFromFile(DataFolder(), fileName); }
    static void DeleteFile(std::string_view folder, std::string_view name);  // fine when there is none
};
