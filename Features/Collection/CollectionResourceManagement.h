#pragma once

#include "Records/Collection/PuzzleCollectionMsg.h"

// The sprites of an album, which have the name of its theme and are part of the game. An album with a new
// theme needs an update of the game.
class CollectionResourceManagement {
public:
    static bool HasResources(const PuzzleCollectionSettings& settings);
    static std::string GetSetSprite(int setId, std::string_view themeKey);
    static std::string GetSetTerm(int setId, std::string_view themeKey);
    static std::string GetHeaderSprite(std::string_view themeKey);  // for the page of the album
    static std::string GetUnlockSprite(std::string_view themeKey);  // for the start and the end of the album
};
