#pragma once

#include "GameMechanics/Data/LevelCoinReward.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/Reward.h"
#include "Services/Bundles/DataAssetSettings.h"

enum class LevelDifficulty : int32_t;

struct BuyExtraCardRigSettings {
    int32_t UserLevel = 0, NumCards = 0;
    RECORD(BuyExtraCardRigSettings, UserLevel, NumCards)
};

struct InventoryStashValue {
    ::RewardType RewardType = ::RewardType::None;
    double ValueInCoins = 0;  // for one piece, or for one minute of a timed reward
    RECORD(InventoryStashValue, RewardType, ValueInCoins)
};

struct WelcomeBackRewardSettings {
    int32_t DaysPassed = 0;
    std::vector<Reward> Rewards;
    float MaxInventoryValue = 0;  // in dollars; a player who owns more gets another gift
    RECORD(WelcomeBackRewardSettings, DaysPassed, Rewards, MaxInventoryValue)
};

// Prices in coins, and the values of rewards.
struct EconomySettings : DataAssetSettings<EconomySettings> {
    int32_t LivesRefillCost = 900;
    int32_t StockCardRewardMultiplier = 10;
    int32_t RegularCardRewardValue = 1, WildcardRewardValue = 3, SpecialCardRewardValue = 2;
    std::vector<LevelCoinReward> LevelRewards;
    int32_t HardLevelBonusCoins = 100, ExtraHardLevelBonusCoins = 150;
    LevelCoinReward gardenLeagueCoinReward;
    int32_t ExtraMovesCardCount = 5, ExtraMovesLoseStreakAdition = 5, ExtraMovesMaxCardsAddition = 15, ExtraMovesLoseStreakStart = 5;
    int32_t VideoAdExtraCards = 3;
    int32_t ExtraMovesPrice = 900, MaxExtraMovesPrice = 1900, ExtraMovesPricesAddition = 1000;
    int32_t WildcardPrice = 1200, WildcardIncrement = 1000;
    bool GiveWildcardOnMultiplerExtramoves = true;
    int32_t UndoPrice = 400, UndoIncrement = 500, MaxUndoPrice = 400;
    std::vector<WelcomeBackRewardSettings> welcomeBackRewardSettingsList;
    WelcomeBackRewardSettings bigInventoryValue;
    int32_t WelcomeBackUnlockLevel = 30;
    std::vector<InventoryStashValue> InventoryStashValues;
    double coinsToDollar = 0.00199f;
    std::vector<BuyExtraCardRigSettings> extraCardRigSettingsList;
    RECORD(EconomySettings, LivesRefillCost, StockCardRewardMultiplier, RegularCardRewardValue, WildcardRewardValue, SpecialCardRewardValue,
           LevelRewards, HardLevelBonusCoins, ExtraHardLevelBonusCoins, gardenLeagueCoinReward, ExtraMovesCardCount,
           ExtraMovesLoseStreakAdition, ExtraMovesMaxCardsAddition, ExtraMovesLoseStreakStart, VideoAdExtraCards, ExtraMovesPrice,
           MaxExtraMovesPrice, ExtraMovesPricesAddition, WildcardPrice, WildcardIncrement, GiveWildcardOnMultiplerExtramoves, UndoPrice,
           UndoIncrement, MaxUndoPrice, welcomeBackRewardSettingsList, bigInventoryValue, WelcomeBackUnlockLevel, InventoryStashValues,
           coinsToDollar, extraCardRigSettingsList)

    int64_t GetValueInCost(const Reward& reward) const { return GetValueInCost(reward.RewardType, reward.Amount, reward.Duration); }
    int64_t GetValueInCost(RewardType type, int64_t amount, int64_t duration) const;
    double ConvertCoinsToDollars(int64_t coins) const { return coinsToDollar * static_cast<double>(coins); }
    std::optional<LevelCoinReward> GetLevelWonCoinReward(LevelDifficulty difficulty, bool isGardenLeague) const;
    std::optional<BuyCardsRig> GetBuyCardsRig(int userLevel) const;
    const std::vector<Reward>* GetWelcomeBackRewards(int daysPassed, double currentInventoryValue) const;  // null if there is no gift
    std::string ValidateSettings() const;
};
