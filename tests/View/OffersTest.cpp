#include "HomeGuest.h"
#include "../LiveEventNews.h"
#include "Features/Offers/OnePlusOneOfferModel.h"
#include "Model/LiveEvents/LiveEvent.h"
#include "Model/Payments/PaymentModel.h"
#include "Services/Store/TestStore.h"
#include "View/Offers/OnePlusOneOfferPopup.h"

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
    void Buy(std::string_view button, StoreAnswer answer) {
        TestStore::Instance().Expect({.answer = answer});
        Tap(*FindShown(button));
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
