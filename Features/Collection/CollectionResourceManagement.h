#pragma once

#include "Records/Collection/PuzzleCollectionMsg.h"

// Finds the sprites and texts of an album, whose names contain the album's theme. They are part of the game, so an album with a new
// theme needs an update of the game.
class CollectionResourceManagement {
public:
    static bool HasResources(const PuzzleCollectionSettings& settings);
    static std::string GetSetSprite(int setId, std::string_view themeKey);
    static std::string GetSetTerm(int setId, std::string_view themeKey);
    static std::string GetHeaderSprite(std::string_view themeKey);  // for the page of the album
    static std::string GetUnlockSprite(std::string_view themeKey);  // for the start and the end of the album
};
