/*
 * Builds the names of an album's sprites and texts from its theme and the ids of its pictures, and
 * checks that the sprites exist. The check gets its names from the same functions, so a changed
 * name pattern applies to it too.
 */
#include "Features/Collection/CollectionResourceManagement.h"

#include "Engine/Graphics/SpriteAtlas.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>
#include <utility>

// Returns for example "set_03_zoo".
static std::string GetSetName(int setId, std::string_view themeKey) {
    // Only ids below 10 get a leading zero, so 12 gives "set_12_zoo". The theme "Zoo" gives the
    // same name as "zoo".
    return Compose(setId < 10 ? "set_0" : "set_", setId, '_', ToLowerCase(themeKey));
}

std::string CollectionResourceManagement::GetSetSprite(int setId, std::string_view themeKey) {
    return "collection_" + GetSetName(setId, themeKey);
}

std::string CollectionResourceManagement::GetSetTerm(int setId, std::string_view themeKey) {
    return "Collection/" + GetSetName(setId, themeKey);
}

std::string CollectionResourceManagement::GetHeaderSprite(std::string_view themeKey) {
    return Compose("collection_base_header_", ToLowerCase(themeKey));
}

std::string CollectionResourceManagement::GetUnlockSprite(std::string_view themeKey) {
    return Compose("collection_unlock_", ToLowerCase(themeKey));
}

// Returns whether this version of the game contains all sprites of the album. If not, logs the first missing one, but only once.
bool CollectionResourceManagement::HasResources(const PuzzleCollectionSettings& settings) {
    auto& theme = settings.themeKey;
    std::vector<std::string> sprites{GetHeaderSprite(theme), GetUnlockSprite(theme)};
    for (auto& set : settings.setSettings)
        sprites.push_back(GetSetSprite(set.id, theme));

    auto missing = std::find_if(sprites.begin(), sprites.end(), [](auto& name) { return !SpriteAtlas::Find(name); });
    if (missing == sprites.end())
        return true;

    // Keeps its value between calls, so repeated checks don't log the same sprite again. It holds
    // just the last name: A, B and A missing in turn give three messages.
    static std::string lastReported;
    if (*missing != lastReported) {
        lastReported = *missing;
        LogWarning(Compose("the album needs a newer version of the game: there is no sprite ", *missing));
    }
    return false;
}
