#pragma once

#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

// The levels that tests play: small levels for single mechanics, and all levels of the game. To add a small level, put its file into
// tests/View/Levels.
namespace LevelFiles {
inline std::string PathOfSmall(const std::string& name) { return "tests/View/Levels/" + name + ".json"; }

inline std::vector<std::string> Small() {
    std::vector<std::string> names;
    for (auto& file : std::filesystem::directory_iterator("tests/View/Levels"))
        names.push_back(file.path().stem());
    std::sort(names.begin(), names.end());
    return names;
}

inline std::vector<std::string> OfTheJourney() {
    std::vector<std::string> names;
    for (int level = 1; Resources::Exists(Compose("Settings/Levels/Level", level)); ++level)
        names.push_back(Compose("Level", level));
    return names;
}

inline std::vector<std::string> All() {
    auto names = Small(), others = OfTheJourney();
    names.insert(names.end(), others.begin(), others.end());
    return names;
}

inline std::string Read(const std::string& name) {
    if (Resources::Exists("Settings/Levels/" + name))
        return Resources::Read("Settings/Levels/" + name);
    std::ifstream file(PathOfSmall(name));
    return {std::istreambuf_iterator<char>(file), {}};
}
}  // namespace LevelFiles
