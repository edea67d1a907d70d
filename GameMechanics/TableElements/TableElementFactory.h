#pragma once

#include <cstdint>

enum class TableElementType : int32_t;
struct TableElementSettings;
class SolitaireEngine;
class TableElement;

// Makes the element that an entry of a level file describes.
struct TableElementFactory {
    static TableElement* CreateTableElement(TableElementSettings& settings, SolitaireEngine& engine);
    static bool HasKind(TableElementType type);
};
