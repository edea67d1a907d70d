/*
 * Checks album settings and finds the weight entry of a rarity. The checks stop at the first
 * problem, so the text names one fault at a time. Each picture's rarity goes through the same
 * lookup.
 */
#include "Records/Collection/PuzzleCollectionMsg.h"

#include "Utility/Log.h"

#include <algorithm>

// The pointer leads into rarityWeights, so changing that vector can invalidate it. If a rarity is
// listed twice, the first entry counts.
const CollectionRarityWeight* PuzzleCollectionSettings::FindWeight(CollectionSetRarity rarity) const {
    auto found = std::find_if(rarityWeights.begin(), rarityWeights.end(), [=](auto& weight) { return weight.rarity == rarity; });
    return found == rarityWeights.end() ? nullptr : &*found;
}

// Returns what is wrong with the settings of an album, or an empty text. An album consists of pictures, and each picture of pieces that the
// player collects.
std::string PuzzleCollectionSettings::ValidateSettings() const {
    if (endTimestamp <= 0)
        return "An album must end!";
    if (setRows != 4 || setCols != 3)
        return "A picture has 4 rows of 3 pieces!";

    if (setSettings.empty())
        return "An album needs pictures!";
    for (size_t i = 0; i < setSettings.size(); ++i) {
        auto& set = setSettings[i];
        // The id must be the index plus 1: the picture at index 2 needs id 3.
        if (set.id != static_cast<int32_t>(i) + 1)
            return "Pictures count up from 1!";
        if (!set.reward.IsValid())
            return Compose("Picture ", set.id, " has no gift!");
        auto* weight = FindWeight(set.rarity);
        // A rarity without an entry gives null, which must be tested before reading the weight.
        if (!weight || weight->weight <= 0)
            return Compose("The rarity of picture ", set.id, " needs a weight above 0!");
    }

    auto areGifts = [](const Rewards& gifts) {
        return !gifts.empty() && std::all_of(gifts.begin(), gifts.end(), [](auto& gift) { return gift.IsValid(); });
    };
    bool areRewardsValid = std::all_of(rewards.begin(), rewards.end(), [&](auto& reward) { return areGifts(reward.rewards); });
    // all_of is true for an empty list, so emptiness needs its own test.
    if (rewards.empty() || !areRewardsValid)
        return "An album needs a gift for completing it!";

    auto& chests = craftSettings.chests;
    bool areChestsValid =
        std::all_of(chests.begin(), chests.end(), [&](auto& chest) { return chest.price > 0 && areGifts(chest.rewards); });
    if (chests.empty() || !areChestsValid)
        return "An album needs chests, with a price and gifts!";
    return "";
}
