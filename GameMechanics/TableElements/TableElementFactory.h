#pragma once

struct TableElementSettings;
class SolitaireEngine;
class TableElement;

// Makes the element that an entry of a level file describes.
struct TableElementFactory {
    static TableElement* CreateTableElement(TableElementSettings& settings, SolitaireEngine& engine);
};
