#pragma once

#include "GameMechanics/Data/LevelSettings.h"

#include <string>

// Draws all levels side by side as one SVG. Cards that can be played at the start are light. The more cards must go first, the darker a
// card is.
class Sketch {
public:
    void Add(int number, const std::string& name, const LevelSettingsBoard& board);
    std::string Text() const;

private:
    std::string _levels;
    int _count = 0;
};
