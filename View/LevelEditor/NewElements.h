#pragma once

#include "GameMechanics/TableElements/TableLayout.h"

#include <string>

struct CardSettingsInfo;

// What can be put onto a table in the level editor, ready to play.
class NewElements {
public:
    static std::vector<std::string> Names();
    // Below all others: the cards that come later lie on it.
    static bool LiesBelow(size_t choice);
    static TableLayout::Table Make(size_t choice);  // some come in twos
    // Effects that somebody has just chosen get what they can't be without.
    static void Complete(CardSettingsInfo& card);
};
