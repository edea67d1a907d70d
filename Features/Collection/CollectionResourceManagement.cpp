#include "Features/Collection/CollectionResourceManagement.h"

#include "Engine/Graphics/SpriteAtlas.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>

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
    return !theme.empty() && SpriteAtlas::Find(GetHeaderSprite(theme)) && SpriteAtlas::Find(GetUnlockSprite(theme)) &&
           std::all_of(settings.setSettings.begin(), settings.setSettings.end(),
                       [&](auto& set) { return SpriteAtlas::Find(GetSetSprite(set.id, theme)) != nullptr; });
}
