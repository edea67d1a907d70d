#pragma once

#include "GameMechanics/TableElements/TableLayout.h"

#include <string>

struct CardSettingsInfo;

// The elements that the level editor can add to a table, with settings that can be played at once.
class NewElements {
public:
    static std::vector<std::string> Names();
    // Returns whether the element goes below all others, because cards lie on it.
    static bool LiesBelow(size_t choice);
    static TableLayout::Table Make(size_t choice);  // some choices are two elements
    // Adds the settings that a newly chosen effect can't work without.
    static void Complete(CardSettingsInfo& card);
};
