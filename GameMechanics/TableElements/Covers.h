#pragma once

#include "GameMechanics/Data/TableElementSettings.h"

// What lies over what on the table of a level, for whoever lays one out. It follows from places, sizes and angles alone; a
// later entry lies over the earlier ones.
class Covers {
public:
    using Table = std::vector<Held<TableElementSettings>>;

    // Writes anew what keeps which entry closed, with all that carpets, clouds and blinds note beside that.
    static void Find(Table& table);
    // A card that lies under another one, which lies under a third, needs to know only the nearest.
    static void KeepNearest(Table& table);
};
