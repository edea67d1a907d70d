#pragma once

#include "Features/Collection/PuzzleCollectionState.h"
#include "GameMechanics/Data/RewardType.h"
#include "Utility/Contains.h"

inline Reward Pack(int32_t pieces, RewardType type = RewardType::CollectionPiece) { return {type, pieces, 0, {}}; }

// Returns an album of three pictures, which pay 100, 200 and 300 coins when all their pieces are found.
inline PuzzleCollectionMsg SmallAlbum(int32_t id, int64_t end) {
    using Rarity = CollectionSetRarity;
    PuzzleCollectionMsg album{.id = id, .unlockLevel = 22};
    auto& settings = album.settings;
    settings.themeKey = "lantern";
    settings.endTimestamp = end;
    settings.setRows = 4;
    settings.setCols = 3;
    settings.unlockRewards = {Pack(2)};
    settings.rewards = {{{Reward::FromCoins(1000)}}, {{Reward::FromCoins(500)}}};
    settings.setSettings = {{1, Rarity::Common, Reward::FromCoins(100)},
                            {2, Rarity::Rare, Reward::FromCoins(200)},
                            {3, Rarity::Legendary, Reward::FromCoins(300)}};
    settings.rarityWeights = {{Rarity::Common, 0.6f, 1}, {Rarity::Rare, 0.3f, 2}, {Rarity::Legendary, 0.1f, 5}};
    settings.craftSettings.chests = {{{Pack(4), Reward::FromCoins(10)}, 50}};
    return album;
}

// Marks all pieces as found, except for `missing`: pairs of picture id and piece id. The gifts of complete pictures count as collected.
inline void MarkFoundExcept(PuzzleCollectionState& album, const std::vector<std::pair<int, int>>& missing) {
    for (auto& set : album.Sets) {
        for (auto& piece : set.Pieces) {
            piece.Found = !Contains(missing, std::pair(set.Id, piece.Id));
            piece.Duplicates = 0;
        }
        set.IsClaimed = set.IsComplete();
    }
}
