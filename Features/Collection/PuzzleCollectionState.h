#pragma once

#include "Records/Collection/PuzzleCollectionMsg.h"

// The album as the player has filled it.

struct CollectionSet {
    int32_t Id = 0;
    CollectionSetRarity Rarity = CollectionSetRarity::None;
    std::vector<std::shared_ptr<CollectionPiece>> Pieces;
    std::shared_ptr<::Reward> Reward;
    bool IsClaimed = false;
    RECORD(CollectionSet, Id, Rarity, Pieces, Reward, IsClaimed)
};

struct PuzzleCollectionState {
    int32_t Id = 0, NumCompletion = 0;
    std::vector<std::shared_ptr<CollectionSet>> Sets;
    PuzzleCollectionSettings Settings;
    int32_t Shards = 0;
    bool IsStarted = false, ShowMainRewardsFlow = false;
    int32_t TotalOpenPieces = 0;
    int64_t StartTimestamp = 0;
    RECORD(PuzzleCollectionState, Id, NumCompletion, Sets, Settings, Shards, IsStarted, ShowMainRewardsFlow, TotalOpenPieces,
           StartTimestamp)
};
