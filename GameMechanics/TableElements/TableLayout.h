#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

// Functions for editing the table of a level. What covers what depends only on positions, sizes and angles;
// later entries lie over earlier ones.
class TableLayout {
public:
    using Table = std::vector<ClonePtr<TableElementSettings>>;

    // Calculates BlockedBy of all entries anew, and the lists of cards that carpets, clouds and blinds have.
    static void FindCovers(Table& table);
    // Removes those ids from BlockedBy that follow from others: if a card lies under a second one, and that under a third,
    // the first card lists only the second.
    static void KeepNearestCovers(Table& table);
    // Numbers the entries from 1 in drawing order, and changes every reference to them. Rounds positions and angles, and
    // brings the angles into the range from 0 to 360 degrees. Clears BlockedBy, so call FindCovers() afterwards.
    static void Tidy(Table& table);
};
