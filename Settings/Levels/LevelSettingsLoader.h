#pragma once

#include "GameMechanics/Data/LevelSettings.h"

// Loads level files by their number: from the downloaded bundle, or else those that came with the game.
class LevelSettingsLoader {
public:
    static std::string GetResourcesPath(int level);
    static bool Exists(int level);
    static LevelSettings Load(int level);  // throws if there is no such level, or if it can't be played
    // Call this if a level was read but couldn't be started. If the level was downloaded, Load() returns the version that came with the
    // game from now on.
    static void Refuse(int level);

    // For trying out a level file: Load() returns this file instead of the level with this number. Throws if it can't be played.
    static void OverrideLevel(int level, const std::string& path);
};
