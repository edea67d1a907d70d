#include "LevelPlayer.h"
#include "Model/Payments/PaymentModel.h"
#include "View/Common/ShopUtil.h"
#include "View/Level/BuyMovesController.h"
#include "View/Level/WildcardViewController.h"

namespace {
int64_t Coins() { return WalletModel::Instance().Coins(); }

void BeRich(int64_t coins) {
    auto& wallet = WalletModel::Instance();
    wallet.AddCoins(coins - wallet.Coins(), RewardSource::Debug, false);
    wallet.AddWildCard(-wallet.Wallet().WildcardWallet.Amount);
    wallet.AddExtraMoves(-wallet.Wallet().ExtraMoves.Amount);
}
}  // namespace

// Each wildcard is dearer than the last one. Taking all back returns every coin, and the first price.
TEST(Purchases, WildcardsCostMoreAndMoreAndAreGivenBack) {
    LevelPlayer player(14);
    BeRich(10000);
    auto& button = *player.screen->FindPart<WildcardViewController>();
    int64_t left = 10000;
    for (int64_t price : {1200, 2200, 3200}) {
        EXPECT_EQ(button.priceLabel->text, ShopUtil::GetCoinAmountLabel(price));
        player.Tap(button.Object());
        player.Tap(button.Object());  // never onto another one
        EXPECT_EQ(Coins(), left -= price);
        player.WaitForRest();
        for (auto* card : player.Engine().TableController.GetTableCards())
            if (card->IsOpen()) {
                player.TapCard(card->Id);
                break;
            }
        player.WaitForRest();
        player.ExpectTruth();
    }
    player.Tap(button.Object());
    EXPECT_EQ(Coins(), left) << "too dear";
    while (player.Engine().UndoLogicController.HasActions()) {
        player.Undo();
        player.Wait(0.3f);
    }
    player.WaitForRest();
    player.ExpectTruth();
    EXPECT_EQ(Coins(), 10000);
    EXPECT_EQ(button.priceLabel->text, "1 200");
}

TEST(Purchases, AnEmptyStockSellsCards) {
    LevelPlayer player(14);
    BeRich(5000);
    auto& button = *player.screen->FindPart<BuyMovesController>();
    auto& stock = player.Engine().StockController;
    for (int64_t price : {900, 1900}) {
        EXPECT_FALSE(button.Object().IsActive());
        player.DrawAll();
        EXPECT_TRUE(button.Object().IsActive());
        int64_t before = Coins();
        player.Tap(button.Object());
        EXPECT_EQ(Coins(), before - price);
        EXPECT_EQ(stock.CardCount(), price == 900 ? 5 : 6) << "the second one brings a wildcard";
        player.Tap(button.Object());
        EXPECT_EQ(Coins(), before - price) << "it takes no taps on its way out";
        player.Wait(2);
        player.ExpectTruth();
    }
    EXPECT_EQ(stock.GetStockCards().front()->CardType(), CardType::Wildcard);
}

TEST(Purchases, AfterOneForRealMoneyTheNextCardsMatch) {
    LevelPlayer player(14);
    BeRich(5000);
    auto& stock = player.Engine().StockController;
    PaymentModel::Instance().OnSuccess.Raise({}, {});
    player.DrawAll();
    player.Tap(player.screen->FindPart<BuyMovesController>()->Object());
    EXPECT_EQ(std::count_if(stock.GetStockCards().begin(), stock.GetStockCards().end(),
                            [](auto* card) { return card->SettingsInfo.DeckRiggedType == DeckRiggedType::ForceMatch; }),
              4);
}
