#pragma once

#include "Utility/Files/DiskTrouble.h"
#include "Utility/Files/FileUtils.h"

#include <vector>

// Small files in the data folder that the game reads and writes during play without waiting for the disk.
// Read() returns a changed text at once, while a background thread writes it to the disk, in the order of the
// changes. A failed write is reported and tried again with the next change or flush. Thread-safe.
class CachedFiles {
public:
    static bool Has(std::string_view name);
    static std::optional<std::string> Read(std::string_view name);
    // Replaces the file's content. Without a text, deletes the file.
    static void Write(std::string_view name, std::optional<std::string> text, FileAccess access = FileAccess::Everyone);
    // Returns the files directly in the folder as "folder/name". May list a file twice, and files that are about to be deleted.
    static std::vector<std::string> Names(std::string_view folder);

    // Waits until all changes are on the disk. Returns false if a file can't be written.
    static bool Flush();
    // Flushes, then forgets all cached files, so that they are read from the disk again as after a restart.
    static void Reload();
    // Returns why the newest text of the file isn't on the disk: None if the text is there, nothing while it still waits to be written.
    static std::optional<DiskTrouble> FindTrouble(std::string_view name);
    // Simulates that the game is killed: writes only the next `written` files and drops all other changes. Call Reload() afterwards.
    static void SimulateKill(size_t written);
};
