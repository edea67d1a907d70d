#include "Features/Collection/CollectionResourceManagement.h"

#include "Engine/Graphics/SpriteAtlas.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>
#include <utility>

static std::string NameOfSet(int setId, std::string_view themeKey) {
    return Compose(setId < 10 ? "set_0" : "set_", setId, '_', ToLowerCase(themeKey));
}

std::string CollectionResourceManagement::GetSetSprite(int setId, std::string_view themeKey) {
    return "collection_" + NameOfSet(setId, themeKey);
}

std::string CollectionResourceManagement::GetSetTerm(int setId, std::string_view themeKey) {
    return "Collection/" + NameOfSet(setId, themeKey);
}

std::string CollectionResourceManagement::GetHeaderSprite(std::string_view themeKey) {
    return Compose("collection_base_header_", ToLowerCase(themeKey));
}

std::string CollectionResourceManagement::GetUnlockSprite(std::string_view themeKey) {
    return Compose("collection_unlock_", ToLowerCase(themeKey));
}

bool CollectionResourceManagement::HasResources(const PuzzleCollectionSettings& settings) {
    auto& theme = settings.themeKey;
    std::vector<std::string> pictures{GetHeaderSprite(theme), GetUnlockSprite(theme)};
    for (auto& set : settings.setSettings)
        pictures.push_back(GetSetSprite(set.id, theme));
    auto missing = std::find_if(pictures.begin(), pictures.end(), [](auto& name) { return !SpriteAtlas::Find(name); });
    static std::string told;
    if (missing != pictures.end() && std::exchange(told, *missing) != *missing)
        LogWarning(Compose("the album needs a newer version of the game: there is no sprite ", *missing));
    return missing == pictures.end();
}
