#include "Customer.h"
#include "Features/LuckyMail/LuckyMailModel.h"
#include "Utility/Time/Millis.h"
#include "View/BalloonHunt/BalloonHuntPopup.h"
#include "View/LuckyMail/LuckyMailHome.h"
#include "View/LuckyMail/LuckyMailPopup.h"

// Taps anything, run after run: letters, socks, the shop, the rack.
TEST(LuckyMail, FinishesEachRunWithRandomTaps) {
    Customer player({"luckyMail"});
    player.WaitUntilIdle();
    auto& mail = LuckyMailModel::Instance();
    auto& coins = WalletModel::Instance().Wallet().Coins.Amount;
    for (int run = 0; run < 6; ++run) {
        coins = 1500;
        if (run > 0) {
            auto offer = LuckyMailRerunPopup::Show();
            player.Wait(0.5f);
            auto button = offer->Object().FindDescendant("Buy")->WorldRect().Centre();
            for (int i = 0; i < 2; ++i)
                Input::Tap(button);
            EXPECT_EQ(coins, 600);
        } else {
            LuckyMailPopup::Show();
        }
        player.Wait(0.3f);
        auto popup = PopupManager::Instance().GetPopup<LuckyMailPopup>();
        ASSERT_TRUE(popup);
        for (int i = 0; i < 2000 && popup; ++i) {
            Input::Tap(player.random.Range(0, 2) ? popup->cells[static_cast<size_t>(player.random.Range(0, 4))]->WorldRect().Centre()
                                                 : player.AnyButton());
            if (auto shop = PopupManager::Instance().GetPopup<ShopPopup>())
                shop->Close();
            player.Wait(0.2f);
        }
        EXPECT_FALSE(popup);
        EXPECT_EQ(mail.Info()->CurrentRun, run + 1);
        EXPECT_FALSE(mail.Info()->Run);
        player.WaitUntilIdle();
        EXPECT_TRUE(Input::IsEnabled());
    }
    EXPECT_EQ(errors, "");
}

// The buttons "GiveUp" and "Revive" appear where players quickly tap the letters.
TEST(LuckyMail, IgnoresFastTapsOnGiveUpAndRevive) {
    for (bool givesUp : {true, false}) {
        Customer player({"luckyMail"});
        player.WaitUntilIdle();
        auto& coins = WalletModel::Instance().Wallet().Coins.Amount;
        coins = 5000;
        auto popup = LuckyMailPopup::Show();
        auto button = popup->Object().FindDescendant(givesUp ? "GiveUp" : "Revive");
        for (int i = 0; i < 2000 && popup && !popup->failHolder->IsActiveSelf(); ++i) {
            Input::Tap(popup->cells[static_cast<size_t>(player.random.Range(0, 4))]->WorldRect().Centre());
            Input::Tap(button->WorldRect().Centre());
            player.Wait(0.2f);
        }
        if (!popup)
            continue;  // one run in six has no sock
        for (int taps = 0; taps < 5; ++taps) {
            player.Tap(*button);
            player.Wait(1.1f);
        }
        EXPECT_TRUE(popup && popup->failHolder->IsActiveSelf());
        EXPECT_EQ(coins, 5000);
        player.Wait(0.5f);
        player.Tap(*button);
        EXPECT_EQ(coins < 5000, !givesUp);
        player.Wait(1);
        EXPECT_EQ(!popup, givesUp);
        PopupManager::Instance().RemoveAllPopups();
    }
    EXPECT_EQ(errors, "");
}

// The icon stays beside the room until home is loaded again.
TEST(LuckyMail, IconShowsWhenEventIsFinished) {
    GameTime::InitializeServerTime(GameTime::UtcNowTimestamp(), 0);
    Customer player({"luckyMail", "balloonHunt"}, 30);
    player.WaitUntilIdle();
    auto labels = [] {
        std::vector<std::string> texts;
        for (auto& icon : MainScreenController::Instance->homeScreen->icons->FindAll<TimedOfferButton>())
            if (icon->Object().Find<LuckyMailEntryController>() || icon->Object().Find<BalloonHuntBtnController>())
                texts.push_back(icon->timerLabel->text);
        return texts;
    };
    EXPECT_EQ(labels().size(), 2u);
    GameTime::InitializeServerTime(GameTime::UtcNowTimestamp() + 31 * Millis::Minute, 0);
    player.Wait(2);
    EXPECT_EQ(labels(), (std::vector<std::string>{"Finished", "Finished"}));
    player.ComeHome(Played(true));
    EXPECT_TRUE(labels().empty());
    EXPECT_EQ(errors, "");
}
