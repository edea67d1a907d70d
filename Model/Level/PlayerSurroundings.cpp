#include "Model/Level/PlayerSurroundings.h"

#include "Model/Level/LevelModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/GeneralSettings.h"

PlayerSurroundings::PlayerSurroundings() {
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
}

// A move that fails on a player's device has to be heard of.
void PlayerSurroundings::ReportError(std::string_view message) { ReportFailure("level", message); }

int64_t PlayerSurroundings::UndoAmount() const {
    return WalletModel::Instance().HasWallet() ? WalletModel::Instance().Wallet().UndoWallet.Amount : 0;
}

void PlayerSurroundings::ClearSeeds(int64_t lastUnused) { LevelModel::Instance().ClearSeeds(lastUnused); }
