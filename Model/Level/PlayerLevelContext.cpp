#include "Model/Level/PlayerLevelContext.h"

#include "Model/Level/LevelModel.h"
#include "Model/Wallet/CurrencyAnalyticsUtil.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/GameplaySettings.h"
#include "Settings/GeneralSettings.h"

// The rules of a level don't know the game's settings, so this copies the values that they need.
PlayerLevelContext::PlayerLevelContext() {
    auto& economy = EconomySettings::Instance();
    prices.ExtraMovesCardCount = economy.ExtraMovesCardCount;
    prices.ExtraMovesLoseStreakStart = economy.ExtraMovesLoseStreakStart;
    prices.ExtraMovesLoseStreakAdition = economy.ExtraMovesLoseStreakAdition;
    prices.ExtraMovesMaxCardsAddition = economy.ExtraMovesMaxCardsAddition;
    prices.ExtraMovesPrice = economy.ExtraMovesPrice;
    prices.ExtraMovesPricesAddition = economy.ExtraMovesPricesAddition;
    prices.MaxExtraMovesPrice = economy.MaxExtraMovesPrice;
    prices.GiveWildcardOnMultiplerExtramoves = economy.GiveWildcardOnMultiplerExtramoves;
    prices.VideoAdExtraCards = economy.VideoAdExtraCards;
    prices.StockCardRewardMultiplier = economy.StockCardRewardMultiplier;
    prices.RegularCardRewardValue = economy.RegularCardRewardValue;
    prices.WildcardRewardValue = economy.WildcardRewardValue;
    prices.SpecialCardRewardValue = economy.SpecialCardRewardValue;
    prices.minDeckSizeEndGame = GeneralSettings::Instance().minDeckSizeEndGame;

    PropellerHelper = GameplaySettings::Instance().CreatePropellerHelper();  // decides which cards a copter prefers to take
}

// Reports to analytics, too, so that the developers learn of a move that fails on a player's device.
void PlayerLevelContext::ReportError(std::string_view message) { ReportFailure("level", message); }

int64_t PlayerLevelContext::UndoAmount() const {
    return WalletModel::Instance().HasWallet() ? WalletModel::Instance().Wallet().UndoWallet.Amount : 0;
}

// Called when the player undoes a wildcard. Gives back what it has cost: nothing, coins, or a wildcard from the wallet.
void PlayerLevelContext::ReturnWildcard(WildcardBuyType type, int64_t price) {
    auto& wallet = WalletModel::Instance();
    switch (type) {
    case WildcardBuyType::Free:
        CurrencyAnalyticsUtil::TrackCurrencyChange(RewardType::Wildcard, 0, 0, RewardSource::InLevelUndoFree);
        break;
    case WildcardBuyType::Buy: wallet.AddCoins(price, RewardSource::BuyWildcardUndo, /*logEvent=*/true); break;
    case WildcardBuyType::Used:
        wallet.AddWildCard(1);
        CurrencyAnalyticsUtil::TrackCurrencyChange(RewardType::Wildcard, 1, 0, RewardSource::InLevelUndo);
        break;
    }
}

void PlayerLevelContext::SpendBooster(RewardType type) {
    WalletModel::Instance().AddBooster(type, -1);
    CurrencyAnalyticsUtil::TrackCurrencyChange(type, -1, 0, RewardSource::InLevel);
}

void PlayerLevelContext::ReturnBooster(RewardType type) {
    WalletModel::Instance().AddBooster(type, 1);
    CurrencyAnalyticsUtil::TrackCurrencyChange(type, 1, 0, RewardSource::InLevelUndo);
}

// Called when the player undoes the purchase of a booster.
void PlayerLevelContext::RefundBoughtBooster(RewardType type, int64_t price) {
    auto& wallet = WalletModel::Instance();
    wallet.AddCoins(price, RewardSource::BuySingleBoosterUndo, /*logEvent=*/true);
    wallet.AddBooster(type, -1);
}

void PlayerLevelContext::ClearSeeds(int64_t lastUnused) { LevelModel::Instance().ClearSeeds(lastUnused); }

void PlayerLevelContext::OnCurrencyUsed(SolitaireEngine& engine, RewardType type, int32_t amount, LevelPayment payment) {
    LevelModel::Instance().Statistics.LogCurrency(engine, type, amount, payment);
}

void PlayerLevelContext::OnCardsMissed(SolitaireEngine& engine, int32_t count) {
    LevelModel::Instance().Statistics.TrackMissingCards(engine, count);
}
