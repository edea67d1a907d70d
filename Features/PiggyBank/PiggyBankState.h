#pragma once

#include "Records/Rewards/Reward.h"
#include "Utility/RecordTypes.h"

enum class LevelDifficulty : int32_t;

// Messages contain the numbers: never change one.
ENUM(PiggyBankShopVisibility, int32_t, VisibleInShopDefault = 0, VisibleInShopInLevel = 1, VisibleBoth = 2, NotVisible = 3)

struct PiggyBankLevel {
    int32_t level = 0;
    int32_t goal = 0;  // coins that fill the bank, and that the player gets for buying it
    std::string productId;
    RECORD(PiggyBankLevel, level, goal, productId)

    ::Reward Reward() const { return ::Reward::FromCoins(goal); }
};

// The coins that a won level adds to the bank, for each difficulty.
struct PiggyBankLevelCoinReward {
    int32_t extraHardLevelCoins = 0, hardLevelCoins = 0, regularLevelCoins = 0, bonusLevelCoins = 0;
    RECORD(PiggyBankLevelCoinReward, extraHardLevelCoins, hardLevelCoins, regularLevelCoins, bonusLevelCoins)
};

struct PiggyBankSettings {
    int32_t unlockLevel = 0;
    std::vector<PiggyBankLevel> levels;  // numbered from 0
    PiggyBankLevelCoinReward levelCoinRewards;
    PiggyBankShopVisibility shopVisibility = PiggyBankShopVisibility::VisibleInShopDefault;
    RECORD(PiggyBankSettings, unlockLevel, levels, levelCoinRewards, shopVisibility)

    int MaxPiggyBankLevel() const;
};

// The event as the server sends it.
struct PiggyBank {
    int64_t id = 0, endTimestamp = 0;
    PiggyBankSettings settings;
    RECORD(PiggyBank, id, endTimestamp, settings)
};

// What the player has last seen of the bank.
struct PiggyBankShownState {
    int64_t lastShownTimestamp = 0;
    int32_t lastShownLevel = 0;
    int64_t lastShownCoinsStored = 0;
    bool notCompletedOnShowing = false;
    RECORD(PiggyBankShownState, lastShownTimestamp, lastShownLevel, lastShownCoinsStored, notCompletedOnShowing)
};

struct PiggyBankState {
    int64_t endTimestamp = 0, id = 0;
    int32_t currentLevel = 0;
    int64_t coinsStored = 0;
    std::optional<PiggyBankShownState> shownState;
    RECORD(PiggyBankState, endTimestamp, id, currentLevel, coinsStored, shownState)

    std::optional<PiggyBankSettings> settings;  // not saved

    const PiggyBankLevel* CurrentLevel() const;
    int64_t CurrentLevelCoinsGoal() const { return CurrentLevel() ? CurrentLevel()->goal : 0; }
    std::string CurrentLevelProductId() const { return CurrentLevel() ? CurrentLevel()->productId : ""; }
    bool IsPiggyBankFull() const { return CurrentLevel() && coinsStored >= CurrentLevel()->goal; }
    bool IsCompleted() const { return settings && currentLevel > settings->MaxPiggyBankLevel(); }

    int GetCoinsAdded(LevelDifficulty difficulty) const;
    int64_t AddCoinsToPiggyBank(LevelDifficulty difficulty);  // adds only the coins that fit, and returns their number

    PiggyBankShownState CurrentShownState() const;
    bool ShouldShow() const;  // whether the bank has become full or was bought since the player last saw it, or a day has passed
};
