#include "HomeGuest.h"
#include "../LiveEventNews.h"
#include "Features/Offers/OnePlusOneOfferModel.h"
#include "Model/LiveEvents/LiveEvent.h"
#include "Model/Payments/PaymentModel.h"
#include "Services/Store/TestStore.h"
#include "View/Market/MarketPopup.h"
#include "View/Market/MarketRewardRenderer.h"
#include "View/Offers/OnePlusOneOfferPopup.h"
#include "View/Shop/ShopPopup.h"
#include "View/Offers/ThreeWayOfferPopup.h"

namespace {
// Somebody who has come far enough for all offers, and comes home from a level while some of them run.
class Customer : public RestlessGuest {
public:
    explicit Customer(const std::vector<std::string>& events, int64_t minutes = 60) {
        ProgressionModel::Instance().Reach(95);
        PaymentModel::Instance().OnLogin();
        if (!PaymentModel::Instance().InitializedStore)
            PaymentModel::Instance().Initialize();
        WaitFor([] { return PaymentModel::Instance().InitializedStore; });
        Hear(events, minutes);
        ComeHome(Played(true));
    }
    static void Hear(const std::vector<std::string>& events, int64_t minutes) {
        auto news = NewsOf(events, GameTime::UtcNowTimestamp() + minutes * 60'000);
        for (auto* event : ILiveEvent::All())
            event->OnSyncResponse(news);
    }

    template <class T>
    Ref<T> WaitForPopup() {
        WaitFor([] { return !!PopupManager::Instance().GetPopup<T>(); });
        Wait(4);  // until all of it is there
        return PopupManager::Instance().GetPopup<T>();
    }
    void Buy(std::string_view button, StoreAnswer answer) { Buy(*FindShown(button), answer); }
    void Buy(SceneObject& button, StoreAnswer answer) {
        TestStore::Instance().Expect({.answer = answer});
        Tap(button);
        Wait(1);
    }
    void TakeRewards() {
        auto rewards = WaitForPopup<RewardsPopup>();
        ASSERT_TRUE(rewards);
        Tap(*rewards->claimButton);
        Wait(2);
    }
};
}  // namespace

TEST(Offers, OpenOnceAfterALevelAndWaitBehindTheirButton) {
    Customer player({"onePlusOneOffer"});
    auto popup = player.WaitForPopup<OnePlusOneOfferPopup>();
    ASSERT_TRUE(popup);
    player.Buy("Buy", StoreAnswer::Cancelled);
    EXPECT_TRUE(popup);
    player.Tap(*player.FindShown("CloseButton"));
    player.Wait(0.5f);
    EXPECT_FALSE(popup);
    player.ComeHome(Played(true));
    player.ComeToRest();
    EXPECT_FALSE(PopupManager::Instance().GetPopup<OnePlusOneOfferPopup>());

    auto button = player.FindShown("OnePlusOneOffer");
    player.Tap(*button);
    player.Wait(4);
    auto& wallet = WalletModel::Instance();
    auto coins = wallet.Coins();
    auto wildcards = wallet.Wallet().WildcardWallet.Amount;
    player.Buy("Buy", StoreAnswer::Bought);
    EXPECT_FALSE(button->IsActive());
    player.TakeRewards();
    EXPECT_EQ(wallet.Coins(), coins + 4000);
    EXPECT_EQ(wallet.Wallet().WildcardWallet.Amount, wildcards + 2);
    player.ComeToRest();
    EXPECT_TRUE(Input::IsEnabled());
    EXPECT_EQ(errors, "");
}

TEST(Offers, TheMarketOpensOnceAndSellsUntilNothingIsLeft) {
    Customer player({"market"});
    auto& wallet = WalletModel::Instance();
    auto popup = player.WaitForPopup<MarketPopup>();
    ASSERT_TRUE(popup);
    auto stalls = popup->rewardsHolder->FindAllBelow<MarketRewardRenderer>();
    ASSERT_EQ(stalls.size(), 9u);
    auto &zeppelins = *stalls[5], &wildcards = *stalls[7];

    wallet.AddCoins(1399 - wallet.Coins(), RewardSource::Debug, false);
    player.Tap(zeppelins.Object());
    player.Wait(1);
    auto shop = PopupManager::Instance().GetPopup<ShopPopup>();
    ASSERT_TRUE(shop);
    shop->Close();
    player.Wait(1);
    wallet.AddCoins(1, RewardSource::Debug, false);
    for (int taps = 0; taps < 2; ++taps)
        player.Tap(zeppelins.Object());
    player.TakeRewards();
    EXPECT_EQ(wallet.Coins(), 0);
    EXPECT_TRUE(zeppelins.holderSold->IsActive());
    player.Tap(zeppelins.Object());
    player.Wait(1);
    EXPECT_TRUE(PopupManager::Instance().TopPopup() == popup);

    auto before = wallet.Wallet().WildcardWallet.Amount;
    auto buy = [&](StoreAnswer answer) {
        TestStore::Instance().Expect({.answer = answer});
        player.Tap(wildcards.Object());
        player.Wait(1);
    };
    buy(StoreAnswer::Refused);
    EXPECT_EQ(wildcards.lblAvailable->text, "2/2");
    buy(StoreAnswer::Bought);
    player.TakeRewards();
    EXPECT_EQ(wildcards.lblAvailable->text, "1/2");
    EXPECT_EQ(wallet.Wallet().WildcardWallet.Amount, before + 5);

    player.ComeHome(Played(true));
    player.ComeToRest();
    EXPECT_FALSE(PopupManager::Instance().GetPopup<MarketPopup>());
    auto button = player.FindShown("Market");
    MarketModel::Instance().Market()->endTimestamp = 1;
    player.Wait(2);
    EXPECT_FALSE(button->FindBelow("TimeTag")->IsActive());
    player.Tap(*button);
    player.Wait(1);
    EXPECT_TRUE(PopupManager::Instance().GetPopup<MarketPopup>());
    EXPECT_EQ(errors, "");
}

TEST(Offers, OfThreeBundlesEndWithTheFirstPurchase) {
    Customer player({"threeWayOffer"});
    auto popup = player.WaitForPopup<ThreeWayOfferPopup>();
    ASSERT_TRUE(popup);
    PaymentModel::Instance().OnSuccess.Raise({.ProductId = "quilted_lantern.coins.1000"}, {Reward::FromCoins(1000)});
    player.Wait(1);
    ASSERT_TRUE(popup) << "paid late, and none of its own";
    EXPECT_FALSE(PopupManager::Instance().GetPopup<RewardsPopup>());

    auto button = player.world.SceneRoot().FindBelow("ThreeWayOffer");
    EXPECT_TRUE(button->IsActive());
    auto coins = WalletModel::Instance().Coins();
    player.Buy(popup->offerViews[1]->button->Object(), StoreAnswer::Bought);
    EXPECT_FALSE(button->IsActive());
    player.TakeRewards();
    EXPECT_FALSE(popup);
    EXPECT_EQ(WalletModel::Instance().Coins(), coins + 6000);

    Customer::Hear({"threeWayOffer"}, 120);
    player.ComeHome(Played(true));
    popup = player.WaitForPopup<ThreeWayOfferPopup>();
    ASSERT_TRUE(popup) << "another end: another offer";
    coins = WalletModel::Instance().Coins();
    player.Buy(popup->buyAllOffersButton->Object(), StoreAnswer::Bought);
    player.TakeRewards();
    EXPECT_EQ(WalletModel::Instance().Coins(), coins + 22000);
    player.ComeToRest();
    EXPECT_EQ(errors, "");
}
