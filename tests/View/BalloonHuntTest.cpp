#include "Customer.h"
#include "Features/BalloonHunt/BalloonHuntModel.h"
#include "View/BalloonHunt/BalloonHuntPopup.h"

// Taps everything, from the first balloon of the first board to the last one of the third.
TEST(BalloonHunt, CanBeFinishedWithRandomTaps) {
    Customer player({"balloonHunt"});
    auto& hunt = BalloonHuntModel::Instance();
    auto& coins = WalletModel::Instance().Wallet().Coins.Amount;
    player.WaitUntilIdle();
    auto popup = BalloonHuntPopup::Show();
    for (int i = 0; i < 3000 && popup; ++i) {
        coins = std::max<int64_t>(coins, 1000);
        if (player.random.Range(0, 3) == 0)
            player.Tap(popup->buyButton->Object());
        else
            player.Tap(player.random.Pick(popup->balloonRenderers)->Object());
        if (auto shop = PopupManager::Instance().GetPopup<ShopPopup>())
            shop->Close();
        player.Wait(0.1f);
    }
    EXPECT_FALSE(popup);
    EXPECT_EQ(hunt.State()->NumCompleted, 3);
    player.Wait(1);
    EXPECT_TRUE(PopupManager::Instance().GetPopup<RewardsPopup>());
    player.WaitUntilIdle();
    EXPECT_TRUE(Input::IsEnabled());
    EXPECT_EQ(errors, "");
}

TEST(BalloonHunt, SellsNothingMoreOnceItsTimeIsUp) {
    for (bool hasPaid : {true, false}) {
        Customer player({"balloonHunt"});
        player.WaitUntilIdle();
        auto& hunt = BalloonHuntModel::Instance();
        WalletModel::Instance().Wallet().Coins.Amount = 0;
        hunt.State()->PopUnlocked = hasPaid;
        auto popup = BalloonHuntPopup::Show();
        player.Wait(3);
        EXPECT_EQ(popup->buyButton->Object().IsActive(), !hasPaid);
        hunt.State()->EndTimestamp = GameTime::UtcNowTimestamp() - 1;
        player.Wait(1.1f);
        EXPECT_FALSE(popup->buyButton->Object().IsActive());
        player.Tap(popup->balloonRenderers[0]->Object());
        player.Wait(2);
        EXPECT_EQ(!!PopupManager::Instance().GetPopup<RewardsPopup>(), hasPaid);
        EXPECT_EQ(errors, "");
    }
}
