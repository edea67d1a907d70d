#pragma once

#include "GameMechanics/Data/LevelSettings.h"

#include <string>

// All levels side by side as one SVG: cards that can be played at the start are light, the others darker the more of
// them must go first.
class Sketch {
public:
    void Add(int number, const std::string& name, const LevelSettingsBoard& board);
    std::string Text() const;

private:
    std::string _levels;
    int _count = 0;
};
