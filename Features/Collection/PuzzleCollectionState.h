#pragma once

#include "Records/Collection/PuzzleCollectionMsg.h"

// The state of the player's album.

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
    bool ShowMainRewardsFlow = false;  // the album is complete and hasn't been started again
    int32_t TotalOpenPieces = 0;       // pieces from packs since the album was last completed
    int64_t StartTimestamp = 0;
    RECORD(PuzzleCollectionState, Id, NumCompletion, Sets, Settings, Shards, IsStarted, ShowMainRewardsFlow, TotalOpenPieces,
           StartTimestamp)

    bool IsComplete() const;
    bool HasPieces() const;  // whether every picture has pieces
    CollectionSet* GetSetById(int setId);
    void Start(int64_t now);  // empties all pictures, but keeps the shards
    // Ignores settings with another theme, because the pictures would change while the player is collecting them.
    void UpdateSettings(const PuzzleCollectionSettings& settings);
};
