#pragma once

#include "GameMechanics/Data/LevelSettings.h"

// Finds level files by their number.
class LevelSettingsLoader {
public:
    static std::string GetResourcesPath(int level);
    static bool Exists(int level);
    static LevelSettings Load(int level);  // throws when there is none, or when it can't be played
    // It could be read, but not begun. If it was downloaded, the one that came with the game is loaded from now on.
    static void Refuse(int level);

    // For whoever tries out a file that has no number yet. Throws when it can't be played.
    static void PlayInstead(int level, const std::string& path);
};
