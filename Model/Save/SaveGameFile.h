#pragma once

#include "Utility/Files/DiskTrouble.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The player's document as a file of its own, beside the one in the device's store of values. A thread brings it to the
// disk; the good copy before it stays. Main thread only.
class SaveGameFile {
public:
    static constexpr std::string_view Name = "thornbury.keepsake", PreviousName = "thornbury.keepsake.previous";

    static void Write(std::string text);  // soon; of several only the newest
    static void Flush();                  // returns when nothing is left to write
    static void Drop();                   // what is still to be written, as if the game were killed now
    static void Delete();                 // also what is still to be written
    // Adds what is there. False when the device doesn't hand out something that may be there.
    static bool Read(std::vector<std::string>& texts);
    // What keeps the newest text from the disk. Nothing while that is still being tried.
    static std::optional<DiskTrouble> FindTrouble();

    // A text with a last line that tells whether it is still the same. Both travel together, so there is no moment at which
    // they differ. Texts without such a line count as sound.
    static std::string Seal(std::string text);
    static bool IsSound(std::string_view text);
};
