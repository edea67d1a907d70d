#pragma once

#include "Utility/Files/DiskTrouble.h"
#include "Utility/Files/FileUtils.h"

#include <vector>

// Small files below the data folder that the game reads and writes while somebody plays. A new text holds at once; a thread of
// its own brings it to the disk right after, in the order of the changes. What can't be written is reported and tried again
// with the next change or flush. Safe from any thread.
class KeptFiles {
public:
    static bool Has(std::string_view name);
    static std::optional<std::string> Read(std::string_view name);
    // Without a text the file goes.
    static void Write(std::string_view name, std::optional<std::string> text, FileAccess access = FileAccess::Everyone);
    static std::vector<std::string> Names(std::string_view folder);  // of those right in it, which may begin with the folder

    // Returns when everything is on the disk, or false when something can't be written.
    static bool Flush();
    // Flushes and reads everything anew, as the next start would.
    static void Reload();
    // What keeps the newest text from the disk. Nothing while that is still being tried.
    static std::optional<DiskTrouble> FindTrouble(std::string_view name);
    static void Lose(size_t written);  // only so many texts still come to the disk, since the game is killed; reload afterwards
};
