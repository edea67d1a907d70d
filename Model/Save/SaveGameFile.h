#pragma once

#include "Utility/Files/DiskTrouble.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Saves the player's document in a file, in addition to the copy in `Preferences`. A background thread writes the file and keeps the
// previous one, if that is intact. Call only from the main thread.
class SaveGameFile {
public:
    static constexpr std::string_view Name = "thornbury.keepsake", PreviousName = "thornbury.keepsake.previous";

    static void Write(std::string text);  // returns at once; if several texts are waiting, only the newest is written
    static void Flush();                  // waits until everything is written
    static void Drop();                   // drops the text that isn't written yet, as if the game were killed now
    static void Delete();                 // deletes the files and drops the text that isn't written yet
    // Adds the texts of the files that exist. Returns false if one of them may exist but can't be read.
    static bool Read(std::vector<std::string>& texts);
    // Why the newest text couldn't be written. Returns nothing while the thread is still trying.
    static std::optional<DiskTrouble> FindTrouble();

    // Adds a checksum as the last line. It is in the same file as the text, so both are always from the same save. `IsIntact` checks
    // it, and accepts texts without one.
    static std::string AddChecksum(std::string text);
    static bool IsIntact(std::string_view text);
};
