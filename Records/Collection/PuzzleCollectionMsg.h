#pragma once

#include "Records/Collection/CollectionPiece.h"
#include "Records/Rewards/Reward.h"

// The settings of the album, as the server sends them.

// Saves and messages contain the numbers: never change one.
ENUM(CollectionSetRarity, int32_t, None = 0, Common = 1, Rare = 2, Epic = 3, Legendary = 4)

struct CollectionReward {
    Rewards rewards;
    RECORD(CollectionReward, rewards)
};

struct CollectionSetSettings {
    int32_t id = 0;
    CollectionSetRarity rarity = CollectionSetRarity::None;
    Reward reward;
    RECORD(CollectionSetSettings, id, rarity, reward)
};

struct CollectionRarityWeight {
    CollectionSetRarity rarity = CollectionSetRarity::None;
    float weight = 0;             // probability weight of this rarity when a pack chooses a piece
    int32_t duplicatesValue = 0;  // number of shards for a piece that the player already has
    RECORD(CollectionRarityWeight, rarity, weight, duplicatesValue)
};

struct CollectionCraftChest {
    Rewards rewards;
    int32_t price = 0;  // in shards
    RECORD(CollectionCraftChest, rewards, price)
};

struct CollectionCraftSettings {
    std::vector<CollectionCraftChest> chests;
    RECORD(CollectionCraftSettings, chests)
};

struct CollectionTeamSettings {
    int64_t shardCollectionTimeoutInHours = 24;
    int32_t coinsPerDonation = 5;
    RECORD(CollectionTeamSettings, shardCollectionTimeoutInHours, coinsPerDonation)
};

struct PuzzleCollectionSettings {
    std::string themeKey;
    int64_t endTimestamp = 0;
    Rewards unlockRewards;                  // given each time the player starts the album
    std::vector<CollectionReward> rewards;  // for the first completion, the second, …; all later ones use the last entry
    std::vector<CollectionSetSettings> setSettings;
    int32_t setRows = 0, setCols = 0;
    std::vector<CollectionRarityWeight> rarityWeights;
    CollectionCraftSettings craftSettings;
    CollectionTeamSettings teamSettings;
    float newPieceLerpValue = 0.1f;  // probability of a new piece when a picture is nearly complete; for an empty picture it is 1
    bool familyHasCollectionRewards = true, dailyBonusHasCollectionRewards = true;
    int32_t numOfAreaRewards = 4;  // number of album pieces for a finished room
    RECORD(PuzzleCollectionSettings, themeKey, endTimestamp, unlockRewards, rewards, setSettings, setRows, setCols, rarityWeights,
           craftSettings, teamSettings, newPieceLerpValue, familyHasCollectionRewards, dailyBonusHasCollectionRewards, numOfAreaRewards)

    const CollectionRarityWeight* FindWeight(CollectionSetRarity rarity) const;
    std::string ValidateSettings() const;  // returns why players couldn't complete this album, or an empty text
};

struct PuzzleCollectionMsg {
    int32_t id = 0, unlockLevel = 0;
    PuzzleCollectionSettings settings;
    RECORD(PuzzleCollectionMsg, id, unlockLevel, settings)
};
