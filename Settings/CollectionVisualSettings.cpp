/*
 * Checks the settings for album pictures and finds the frame, colour and particles that belong to
 * a rarity. The colour and the particles come from lists in which the first entry for a rarity
 * counts. ValidateSettings requires an entry in both lists for each of the four rarities it names,
 * because the lookups have no fallback and throw if they find nothing.
 */
#include "Settings/CollectionVisualSettings.h"

#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>
#include <stdexcept>

// The album has pictures of 12 puzzle pieces. How rare a picture is decides the colour of its box and the particles around it (the burst).
std::string CollectionVisualSettings::ValidateSettings() const {
    if (pieces.size() != 12)
        return "A picture has 12 pieces!";

    // A new rarity must be added here too. Otherwise a missing colour or burst is noticed only
    // when a lookup throws.
    for (auto rarity :
         {CollectionSetRarity::Common, CollectionSetRarity::Rare, CollectionSetRarity::Epic, CollectionSetRarity::Legendary}) {
        bool hasColor = std::any_of(boxColors.begin(), boxColors.end(), [=](auto& box) { return box.Rarity == rarity; });
        bool hasBurst = std::any_of(rarityVfx.begin(), rarityVfx.end(), [=](auto& effect) { return effect.rarity == rarity; });
        if (!hasColor || !hasBurst)
            return Compose("Each rarity needs a colour and a burst, also ", NameOf(rarity), "!");
    }
    return "";
}

std::string CollectionVisualSettings::GetPuzzleFrame(CollectionSetRarity rarity) {
    return Compose("puzzle_frame_", ToLowerCase(NameOf(rarity)));
}

Colour CollectionVisualSettings::GetPuzzleBoxColor(CollectionSetRarity rarity) const {
    for (auto& box : boxColors)
        if (box.Rarity == rarity)
            return box.Color;
    throw std::runtime_error(Compose("no colour for ", NameOf(rarity), " pictures"));
}

// The result refers to the entry in rarityVfx, so it must not be used after that list changes.
const std::string& CollectionVisualSettings::GetRarityVfx(CollectionSetRarity rarity) const {
    for (auto& effect : rarityVfx)
        if (effect.rarity == rarity)
            return effect.particle;
    throw std::runtime_error(Compose("no burst for ", NameOf(rarity), " pictures"));
}
