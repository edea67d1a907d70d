#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

// Functions for editing the table of a level. Which elements cover each other depends only on their positions, sizes and angles. Later
// elements lie over earlier ones.
class TableLayout {
public:
    using Table = std::vector<ClonePtr<TableElementSettings>>;

    // Calculates BlockedBy of all elements again, and the lists of cards in the settings of carpets, clouds and blinds.
    static void FindCovers(Table& table);
    // Removes ids from BlockedBy that aren't necessary: if card A lies under card B, and B lies under C, then A lists only B.
    static void KeepNearestCovers(Table& table);
    // Gives the elements new ids from 1 in drawing order, and changes every reference to the old ids. Rounds positions and angles, and
    // brings the angles into the range from 0 to 360 degrees. Clears BlockedBy, so call FindCovers() afterwards.
    static void Tidy(Table& table);
};
