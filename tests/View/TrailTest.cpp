#include "Customer.h"
#include "Features/TreasuryOffer/CardTreasuryOfferModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Ads/TestVideoAds.h"
#include "View/TreasuryOffer/TreasuryOfferPopup.h"

namespace {
// A player for whom the Thimble Trail has just opened.
class TrailPlayer : public Customer {
public:
    TrailPlayer() : Customer({"cardTreasuryOffer"}) {
        IVideoAds::Use(std::make_unique<TestVideoAds>());
        popup = WaitForPopup<TreasuryOfferPopup>();
    }
    // Opens the trail again after it was changed.
    void OpenAgain() {
        if (popup)
            popup->Close();
        popup = TreasuryOfferPopup::Show();
        Wait(1);
    }
    void TapGift(int place = 0) {
        if (auto button = popup ? popup->positions[static_cast<size_t>(place)]->FindDescendant("Buy") : Ref<SceneObject>())
            Tap(*button);
    }
    // Checks that the popup looks like a newly opened one.
    void ExpectScreenMatchesRules() {
        auto fresh = TreasuryOfferPopup::Show();
        Wait(2);
        EXPECT_EQ(SameLook::Difference(*popup->mainHolder, *fresh->mainHolder), "");
        fresh->Close();
    }
    CardTreasuryOffer& Trail() { return *trail.Offer(); }

    CardTreasuryOfferModel& trail = CardTreasuryOfferModel::Instance();
    WalletModel& wallet = WalletModel::Instance();
    Ref<TreasuryOfferPopup> popup;
};
}  // namespace

TEST(TreasuryOffer, PopupMatchesModelAfterRandomTaps) {
    TrailPlayer player;
    TestVideoAds::Instance().AddAnswer({VideoAnswer::Watched, -1, 0.3});
    TestStore::Instance().AddAnswer({.answer = StoreAnswer::Bought, .times = -1, .delay = 0.3});
    player.wallet.AddCoins(20000, RewardSource::Debug, false);
    player.wallet.AddSkipIts(3);
    for (auto type : {TreasuryOfferType::Default, TreasuryOfferType::Holiday}) {
        player.Trail().OfferType = type;
        player.OpenAgain();
        int taken = 0;
        player.trail.OnBought.Subscribe(*player.popup, [&](int, const Rewards&) { ++taken; });
        for (int i = 0; i < 300 && taken < 20; ++i) {
            player.TapGift(player.random.Range(0, 3));
            player.Wait(static_cast<float>(player.random.Range(1, 10)) * 0.1f);
        }
        EXPECT_GE(taken, 20);
        player.Wait(8);
        player.ExpectScreenMatchesRules();
    }
    EXPECT_EQ(errors, "");
}

TEST(TreasuryOffer, RepeatsItsOnlyGiftWhenCircular) {
    TrailPlayer player;
    TestVideoAds::Instance().AddAnswer({VideoAnswer::Watched, -1, 1});
    auto& settings = *player.Trail().settings;
    settings.slots = {settings.slots[1]};
    settings.milestones = {{10, {Reward::FromCoins(77)}}};
    auto coins = player.wallet.Coins(), undos = player.wallet.Wallet().UndoWallet.Amount;
    player.OpenAgain();
    for (int times : {1, 2}) {
        player.TapGift();
        player.Wait(0.3f);
        player.TapGift();
        player.Wait(6);
        EXPECT_EQ(player.wallet.Wallet().UndoWallet.Amount, undos + times);
        EXPECT_EQ(player.wallet.Coins(), coins + 77 * times);
        player.ExpectScreenMatchesRules();
    }
    settings.circular = false;
    player.OpenAgain();
    player.TapGift();
    player.Wait(6);
    EXPECT_FALSE(player.popup);
    EXPECT_FALSE(player.FindShown("CardTreasuryOffer")->IsActive());
    EXPECT_EQ(errors, "");
}

// After a free gift, the next gift moves to where the player's finger is.
TEST(TreasuryOffer, IgnoresFastTapsAfterFreeGift) {
    TrailPlayer player;
    player.wallet.AddCoins(5000, RewardSource::Debug, false);
    auto coins = player.wallet.Coins();
    for (bool isForVideo : {true, false}) {
        auto& next = player.Trail().settings->slots[1];
        next.videoAd = isForVideo;
        next.coinPrice = isForVideo ? 0 : 800;
        player.Trail().currentIndex = 0;
        player.wallet.AddSkipIts(1);
        player.OpenAgain();
        for (int taps = 0; taps < 12; ++taps) {
            player.TapGift();
            player.Wait(0.4f);
        }
        EXPECT_EQ(player.Trail().currentIndex, 1);
        EXPECT_EQ(player.wallet.Coins(), coins);
        EXPECT_EQ(player.wallet.Wallet().VideoAdsWallet.SkipItAmount, 1);
        player.Wait(1.5f);
        player.TapGift();
        EXPECT_EQ(player.Trail().currentIndex, 2);
        player.Wait(3);
    }
    EXPECT_EQ(errors, "");
}

TEST(TreasuryOffer, IsNotReplacedWhileItsPopupIsOpen) {
    TrailPlayer player;
    int64_t id = player.Trail().id;
    player.Trail().currentIndex = 6;
    player.OpenAgain();
    TestStore::Instance().AddAnswer({.answer = StoreAnswer::Bought, .delay = 1});
    auto coins = player.wallet.Coins();
    player.TapGift();
    player.Wait(0.5f);
    player.Receive({"cardTreasuryOffer"}, 120);
    player.Wait(1);
    EXPECT_EQ(player.wallet.Coins(), coins + 1200);
    player.Receive({"cardTreasuryOffer"}, 120);
    player.Wait(6);
    EXPECT_EQ(player.Trail().currentIndex, 7);
    EXPECT_EQ(player.Trail().id, id);
    player.ExpectScreenMatchesRules();
    player.popup->Close();
    player.Receive({"cardTreasuryOffer"}, 120);
    EXPECT_EQ(player.Trail().currentIndex, 0);

    player.Trail().currentIndex = 2;
    player.wallet.AddCoins(-player.wallet.Coins(), RewardSource::Debug, false);
    player.OpenAgain();
    player.Wait(0.5f);
    player.TapGift();
    EXPECT_TRUE(PopupManager::Instance().GetPopup<ShopPopup>()) << "the shop must open if the player lacks the coins";
    EXPECT_EQ(errors, "");
}
