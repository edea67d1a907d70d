#pragma once

#include "Records/Collection/PuzzleCollectionMsg.h"

// The pictures of an album bear its theme's name and ship with the game. A theme that isn't there comes with an update.
class CollectionResourceManagement {
public:
    static bool HasResources(const PuzzleCollectionSettings& settings);
    static std::string GetSetSprite(int setId, std::string_view themeKey);
    static std::string GetSetTerm(int setId, std::string_view themeKey);
    static std::string GetHeaderSprite(std::string_view themeKey);  // of the album's page
    static std::string GetUnlockSprite(std::string_view themeKey);  // when it begins and ends
};
