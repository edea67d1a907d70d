#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

// The table of a level, for whoever lays one out. What lies over what follows from places, sizes and angles alone; a later
// entry lies over the earlier ones.
class TableLayout {
public:
    using Table = std::vector<Held<TableElementSettings>>;

    // Writes anew what keeps which entry closed, with all that carpets, clouds and blinds note beside that.
    static void FindCovers(Table& table);
    // A card that lies under another one, which lies under a third, needs to know only the nearest.
    static void KeepNearestCovers(Table& table);
    // Ids count from 1 in drawing order, and whatever names an entry follows. Places are round, angles between 0 and 360. What
    // covers what has to be found again.
    static void Tidy(Table& table);
};
