#include "Features/Shop/ShopModel.h"
#include "Features/Shop/SpecialOffersModel.h"
#include "Model/Payments/PaymentModel.h"
#include "Model/Player.h"
#include "OwnSettings.h"
#include "Settings/Economy/EconomySettings.h"
#include "Settings/Economy/ShopSettings.h"

#include <algorithm>
#include <set>

namespace {
// A shop with two offers: forNewCustomers disappears after the first purchase, and forEverybody brings more coins in the first purchase.
// Each special offer lasts for a day. Only the first special offer is for players who haven't bought anything.
class Shop : public Player {
protected:
    Shop() {
        forNewCustomers.buyOnlyOnce = true;
        forNewCustomers.userSegment = UserSegment::NonPayer;
        forEverybody.buyOnlyOnce = false;
        forEverybody.userSegment = UserSegment::All;
        forEverybody.mainReward = {{RewardType::CoinsPack, 5000}};
        forEverybody.itemsRewards = forEverybody.unlimitedRewards = forEverybody.unlimitedRewards2 = {};
        forEverybody.enabledFirstBuy = true;
        forEverybody.firstBuyReward = {RewardType::CoinsPack, 2400};
        std::ranges::sort(settings->specialOffers, {}, &SpecialOffer::id);
        for (auto& offer : settings->specialOffers) {
            offer.unlockLevel = 68;
            offer.offerDurationHours = 24;
            offer.reintroductionInDays = 1;
            offer.userSegment = &offer == &settings->specialOffers.front() ? UserSegment::NonPayer : UserSegment::All;
        }

        payments.Initialize();
        for (int i = 0; i < 100 && !payments.InitializedStore; ++i)
            world.Step(0.01f);
    }

    // Returns what the purchase has brought.
    Rewards Buy(std::string_view product) {
        Rewards rewards;
        EXPECT_TRUE(shop.TryResolve({.Id = "1", .State = TransactionState::Purchased, .ProductId = std::string(product)}, rewards))
            << product;
        return rewards;
    }
    void SpendRealMoney(double dollars = 1.99) { wallet.AddIapSpend(dollars); }
    const SpecialOfferWrapper* Special() { return SpecialOffersModel::Instance().ActiveOffer(); }

    PaymentModel& payments = PaymentModel::Instance();
    ShopModel& shop = ShopModel::Instance();
    OwnSettings<ShopSettings> settings;
    ShopOffer& forNewCustomers = settings->Offers.at(0);
    ShopOffer& forEverybody = settings->Offers.at(1);
};
}  // namespace

TEST_F(Shop, TheFirstPurchaseBringsMore) {
    auto& coins = settings->GoldPacks.front();
    auto& skipIts = settings->SkipItPacks.front();
    struct Case {
        std::string_view product;
        int64_t first, later;
    };
    for (auto [product, first, later] : {Case{coins.ProductId, coins.Amount + coins.FirstBuyAmount, coins.Amount},
                                         {skipIts.ProductId, 0, 0},
                                         {forEverybody.ProductId, 7400, 5000}}) {
        for (bool isPayer : {false, true}) {
            wallet.Wallet().totalAmountSpent = isPayer ? 2 : 0;
            int64_t before = wallet.Coins();
            Buy(product);
            EXPECT_EQ(wallet.Coins() - before, isPayer ? later : first) << product;
        }
    }
    EXPECT_EQ(forEverybody.mainReward.front().Amount, 5000) << "a purchase must not change the offer itself";
    EXPECT_EQ(wallet.SkipItAmount(), 2 * skipIts.Amount);
}

TEST_F(Shop, OffersDependOnPurchasesAndTime) {
    EXPECT_TRUE(shop.IsAvailable(forNewCustomers));
    Buy(forNewCustomers.ProductId);
    EXPECT_FALSE(shop.IsAvailable(forNewCustomers));
    Buy(forNewCustomers.ProductId);  // paid late
    EXPECT_EQ(Data().Get<ShopData>().boughtOffers.size(), 1u);

    auto dear = forEverybody;
    dear.userSegment = UserSegment::Payer;
    dear.minSpent = 10;
    for (auto [spends, isAvailable] : {std::pair{9.99, false}, {0.01, true}}) {
        SpendRealMoney(spends);
        EXPECT_EQ(shop.IsAvailable(dear), isAvailable);
    }
    dear.endTimestamp = Noon + Hour;
    EXPECT_TRUE(shop.IsAvailable(dear));
    At(Noon + 2 * Hour);
    EXPECT_FALSE(shop.IsAvailable(dear));
    dear = forEverybody;
    dear.ProductId = "unknown";
    EXPECT_FALSE(shop.IsAvailable(dear));
}

// A special offer lasts for a day, and they never run out.
TEST_F(Shop, ShowsDifferentSpecialOfferEveryOtherDay) {
    EXPECT_FALSE(Special());
    ReachLevel(70);
    std::vector<int> shown;
    std::set<SpecialOfferTheme> themes;
    for (int day = 0; day < 40; ++day) {
        At(Noon + day * (Day + Minute));
        LogIn();
        ASSERT_EQ(Special() != nullptr, day % 2 == 0) << day;
        if (!Special())
            continue;
        EXPECT_EQ(Special()->EndTimestamp() - Special()->startTimestamp, Day);
        EXPECT_TRUE(SpecialOffersModel::Instance().CanShow()) << "in each of its turns";
        SpecialOffersModel::Instance().OnShown();
        EXPECT_FALSE(SpecialOffersModel::Instance().CanShow());
        shown.push_back(Special()->OfferId);
        themes.insert(Special()->Theme);
    }
    EXPECT_EQ(std::set(shown.begin(), shown.end()).size(), settings->specialOffers.size());
    EXPECT_EQ(themes.size(), settings->SpecialOfferThemes.size());
}

TEST_F(Shop, SpecialOfferEndsWhenBoughtOrPlayerLeavesSegment) {
    ReachLevel(70);
    LogIn();
    ASSERT_EQ(Special()->Settings()->userSegment, UserSegment::NonPayer);
    SpendRealMoney();
    EXPECT_FALSE(Special());
    At(Noon + 2 * Day + Minute);
    Play(true);
    ASSERT_TRUE(Special());
    auto& offer = *Special()->Settings();
    EXPECT_TRUE(shop.IsAvailable(offer));
    Buy(offer.ProductId);
    EXPECT_FALSE(Special());
    EXPECT_FALSE(shop.IsAvailable(offer));
}

// Extra cards belong to a level. A player who pays after its end gets them for the next level.
TEST_F(Shop, ExtraCardsPaidAfterLevelComeAsPacks) {
    ReachLevel(settings->ExtraCardsOffers.front().unlockLevel + 1);
    auto* offer = shop.GetExtraCardOffer();
    ASSERT_TRUE(offer);
    shop.PromiseExtraCards(3 * EconomySettings::Instance().ExtraMovesCardCount);
    int64_t before = wallet.Wallet().ExtraMoves.Amount;
    EXPECT_EQ(Buy(offer->ProductId).size(), 1u);
    EXPECT_EQ(wallet.Wallet().ExtraMoves.Amount - before, 3);
}
