#pragma once

#include "Records/Collection/PuzzleCollectionMsg.h"

// The album as the player has filled it.

struct CollectionSet {
    int32_t Id = 0;
    CollectionSetRarity Rarity = CollectionSetRarity::None;
    std::vector<CollectionPiece> Pieces;
    ::Reward Reward;
    bool IsClaimed = false;
    RECORD(CollectionSet, Id, Rarity, Pieces, Reward, IsClaimed)

    int CountFound() const;
    bool IsComplete() const { return CountFound() == static_cast<int>(Pieces.size()); }
};

struct PuzzleCollectionState {
    int32_t Id = 0, NumCompletion = 0;
    std::vector<CollectionSet> Sets;
    PuzzleCollectionSettings Settings;
    int32_t Shards = 0;
    bool IsStarted = false;
    bool ShowMainRewardsFlow = false;  // complete, and not begun anew
    int32_t TotalOpenPieces = 0;       // since it was last completed
    int64_t StartTimestamp = 0;
    RECORD(PuzzleCollectionState, Id, NumCompletion, Sets, Settings, Shards, IsStarted, ShowMainRewardsFlow, TotalOpenPieces,
           StartTimestamp)

    bool IsComplete() const;
    bool HasPieces() const;  // in every picture
    CollectionSet* GetSetById(int setId);
    void Start(int64_t now);  // with empty pictures; scraps stay
    // A theme that ships with the game is never changed for another one while players look at it.
    void UpdateSettings(const PuzzleCollectionSettings& settings);
};
