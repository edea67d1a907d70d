#include "Settings/Economy/EconomySettings.h"

#include "Records/Rewards/RewardKind.h"
#include "Settings/Economy/BoosterSettings.h"
#include "Settings/Economy/PowerUpSettings.h"
#include "Utility/Random/Random.h"

#include <algorithm>

// Returns the price of one booster or power-up, or 0 if the shop doesn't sell it.
static double PriceOfItem(RewardType type) {
    auto* booster = BoosterSettings::Instance().GetSettings(type);
    if (booster)
        return booster->PricePerUnit;
    auto* powerUp = PowerUpSettings::Instance().GetSettings(type);
    return powerUp && powerUp->PackAmount > 0 ? static_cast<double>(powerUp->Price) / powerUp->PackAmount : 0;
}

// Returns what a reward is worth in coins, for analytics and to estimate how much a player owns. The duration is in minutes. Only timed
// rewards use it, for example an hour of unlimited lives.
int64_t EconomySettings::GetValueInCost(RewardType type, int64_t amount, int64_t duration) const {
    // The settings contain a value for items that the shop doesn't sell.
    auto findStashValue = [&] {
        for (auto& value : InventoryStashValues)
            if (value.RewardType == type)
                return value.ValueInCoins;
        return 0.0;
    };

    auto kind = RewardKind::Of(type);
    double valueOfOne = 0;  // of one piece, or of one minute
    switch (kind.worth) {
    case RewardWorth::Nothing: break;
    case RewardWorth::Coin: valueOfOne = 1; break;
    case RewardWorth::Wildcard: valueOfOne = WildcardPrice; break;
    case RewardWorth::ExtraCard: valueOfOne = ExtraMovesPrice; break;
    case RewardWorth::Undo: valueOfOne = UndoPrice; break;
    case RewardWorth::Stash: valueOfOne = findStashValue(); break;
    case RewardWorth::Item: valueOfOne = PriceOfItem(type); break;
    }

    double value = valueOfOne * static_cast<double>(kind.isTimed ? duration : amount);
    return static_cast<int64_t>(std::clamp(value, -2147483648.0, 2147483647.0));  // so that a sum of values can't overflow
}

std::optional<LevelCoinReward> EconomySettings::GetLevelWonCoinReward(LevelDifficulty difficulty, bool isGardenLeague) const {
    if (isGardenLeague)
        return gardenLeagueCoinReward;
    for (auto& reward : LevelRewards)
        if (reward.LevelDifficulty == difficulty)
            return reward;
    return std::nullopt;
}

// Returns the cards that the player gets with the first purchase of extra cards in a level. The earlier the level, the more of them fit the
// table. The settings list the last level for each number of such cards.
std::optional<BuyCardsRig> EconomySettings::GetBuyCardsRig(int userLevel) const {
    FreeRandom random;
    for (auto& rig : extraCardRigSettingsList)
        if (rig.UserLevel >= userLevel)
            return BuyCardsRig::CreateRig(rig.NumCards, ExtraMovesCardCount, random);
    return std::nullopt;
}

// Returns the gift for a player who comes back after some days. Players who already own a lot get another gift, bigInventoryValue.
const std::vector<Reward>* EconomySettings::GetWelcomeBackRewards(int daysPassed, double currentInventoryValue) const {
    const WelcomeBackRewardSettings* chosen = nullptr;  // the last one that fits
    for (auto& gift : welcomeBackRewardSettingsList)
        if (daysPassed >= gift.DaysPassed && currentInventoryValue < static_cast<double>(gift.MaxInventoryValue))
            chosen = &gift;

    if (!chosen && daysPassed >= bigInventoryValue.DaysPassed)
        chosen = &bigInventoryValue;
    return chosen ? &chosen->Rewards : nullptr;
}

std::string EconomySettings::ValidateSettings() const {
    for (int32_t price : {LivesRefillCost, ExtraMovesPrice, MaxExtraMovesPrice, WildcardPrice, UndoPrice, MaxUndoPrice})
        if (price < 0)
            return "A price must not be below 0!";
    if (ExtraMovesCardCount <= 0)
        return "ExtraMovesCardCount must be above 0!";
    for (auto& reward : LevelRewards)
        if (reward.MinCoins < 0)
            return "A won level must not cost coins!";
    return {};
}
