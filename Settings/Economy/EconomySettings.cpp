#include "Settings/Economy/EconomySettings.h"

#include "Settings/Economy/ItemSettings.h"
#include "Utility/Random/Random.h"

#include <algorithm>

int64_t EconomySettings::GetValueInCost(RewardType type, int64_t amount, int64_t duration) const {
    auto stash = [&] {
        for (auto& value : InventoryStashValues)
            if (value.RewardType == type)
                return value.ValueInCoins;
        return 0.0;
    };
    double unit = 0;
    switch (type) {
    case RewardType::Coins: unit = 1; break;
    case RewardType::Wildcard: unit = WildcardPrice; break;
    case RewardType::ExtraCard: unit = ExtraMovesPrice; break;
    case RewardType::Undo: unit = UndoPrice; break;
    case RewardType::LivesUnlimited:
    case RewardType::RewardsMultiplier:
    case RewardType::UndoUnlimited:
    case RewardType::SkipIt:
    case RewardType::StartLevelExtraCard:
    case RewardType::BalloonPowerUpUnlimited:
    case RewardType::MagnetPowerUpUnlimited:
    case RewardType::ZeppelinPowerUpUnlimited: unit = stash(); break;
    case RewardType::TrashCan:
    case RewardType::HappyJoker:
    case RewardType::Broom:
        if (auto* settings = BoosterSettings::Instance().GetSettings(type))
            unit = settings->PricePerUnit;
        break;
    case RewardType::BalloonPowerUp:
    case RewardType::MagnetPowerUp:
    case RewardType::ZeppelinPowerUp:
        if (auto* settings = PowerUpSettings::Instance().GetSettings(type); settings && settings->PackAmount > 0)
            unit = static_cast<double>(settings->Price) / settings->PackAmount;
        break;
    default: break;
    }
    double value = unit * static_cast<double>(IsTimedReward(type) ? duration : amount);
    return static_cast<int64_t>(std::clamp(value, -2147483648.0, 2147483647.0));
}

std::optional<LevelCoinReward> EconomySettings::GetLevelWonCoinReward(LevelDifficulty difficulty, bool isGardenLeague) const {
    if (isGardenLeague)
        return gardenLeagueCoinReward;
    for (auto& reward : LevelRewards)
        if (reward.LevelDifficulty == difficulty)
            return reward;
    return std::nullopt;
}

std::optional<BuyCardsRig> EconomySettings::GetBuyCardsRig(int userLevel) const {
    static FreeRandom random;
    for (auto& rig : extraCardRigSettingsList)
        if (rig.UserLevel >= userLevel)
            return BuyCardsRig::CreateRig(rig.NumCards, ExtraMovesCardCount, random);
    return std::nullopt;
}

const std::vector<Reward>* EconomySettings::GetWelcomeBackRewards(int daysPassed, double currentInventoryValue) const {
    const WelcomeBackRewardSettings* chosen = nullptr;
    for (auto& tier : welcomeBackRewardSettingsList)
        if (daysPassed >= tier.DaysPassed && currentInventoryValue < static_cast<double>(tier.MaxInventoryValue))
            chosen = &tier;
    if (!chosen && daysPassed >= bigInventoryValue.DaysPassed)
        chosen = &bigInventoryValue;
    return chosen ? &chosen->Rewards : nullptr;
}

std::string EconomySettings::ValidateSettings() const {
    for (int32_t price : {LivesRefillCost, ExtraMovesPrice, MaxExtraMovesPrice, WildcardPrice, UndoPrice, MaxUndoPrice})
        if (price < 0)
            return "A price must not be below 0!";
    if (ExtraMovesCardCount <= 0)
        return "Whoever buys extra cards must get some!";
    for (auto& reward : LevelRewards)
        if (reward.MinCoins < 0)
            return "A won level must not cost coins!";
    return {};
}
