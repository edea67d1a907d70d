#include "Features/Offers/OnePlusOneOfferModel.h"
#include "Features/Offers/ThreeWayOfferModel.h"
#include "Model/Player.h"
#include "Model/Save/SaveGameManager.h"
#include "Utility/Log.h"

namespace {
class Offers : public Player {
protected:
    Offers() { ReachLevel(89); }

    void Receive(std::string_view offers) {
        LiveEventSyncResponse response;
        response.members = Json::Parse(offers);
        model.OnSyncResponse(response);
    }
    void Run(int64_t end) {
        Receive(Compose(R"({"offersMsg": {"onePlusOneOffer": {"endTimestamp": )", end, R"(, "offersSettings": {"EnabledFromLevel": 88,
            "PaidRewards": [{"RewardType": 1, "Amount": 100}], "FreeRewards": [{"RewardType": 1, "Amount": 20}], "ProductId": "two"}}}})"));
    }
    // Starts the game from its save, while the server sends three bundles.
    void StartAgain(int64_t end) {
        auto saved = ToJson(Data(), SaveGameManager::JsonSerializerSettings);
        UserStateModel::Instance().Data = SaveGameManager::ReadUserData(Json::Parse(saved));
        FromJson(Json::Parse(Compose(R"({"threeWayOffer": {"endTimestamp": )", end, R"(, "offersSettings": {"EnabledFromLevel": 88,
            "OfferSettings": [{"ProductId": "small", "Rewards": [{"RewardType": 1, "Amount": 10}]},
                              {"ProductId": "middle", "Rewards": [{"RewardType": 2, "Amount": 1}, {"RewardType": 1, "Amount": 20}]},
                              {"ProductId": "large", "Rewards": [{"RewardType": 1, "Amount": 40}]}],
            "AllOffersSettings": {"ProductId": "all"}}}})")),
                 login.offersMsg.emplace());
        LogIn();
    }
    bool Buy(const char* product) {
        Rewards rewards;
        return model.TryResolve({.ProductId = product}, rewards);
    }

    OnePlusOneOfferModel& model = OnePlusOneOfferModel::Instance();
};
}  // namespace

TEST_F(Offers, NewEndTimeMeansNewOffer) {
    Run(Noon + Day);
    EXPECT_TRUE(model.CanShow());
    auto coins = wallet.Coins();
    EXPECT_FALSE(Buy("one"));
    EXPECT_TRUE(Buy("two"));
    EXPECT_EQ(wallet.Coins(), coins + 120);
    Run(Noon + Day);
    EXPECT_FALSE(model.IsOfferActive()) << "a bought offer must not come back";
    for (int64_t end : {0, -1}) {
        Run(end);
        EXPECT_EQ(model.Offer()->endTimestamp, Noon + Day) << "a corrupted answer must change nothing";
        EXPECT_TRUE(model.Offer()->isPaidClaimed);
    }
    Receive("{}");
    EXPECT_TRUE(model.Offer());
    Run(Noon + 2 * Day);
    EXPECT_TRUE(model.CanShow());
    Run(Noon - 1);
    EXPECT_FALSE(model.IsOfferActive());
    EXPECT_TRUE(Buy("two")) << "paid late";
    Receive(R"({"offersMsg": {}})");
    EXPECT_FALSE(model.Offer());
    EXPECT_FALSE(Buy("two"));
    Receive(Compose(R"({"offersMsg": {"onePlusOneOffer": {"endTimestamp": )", Noon + Day, R"(, "offersSettings": {}}}})"));
    EXPECT_FALSE(model.CanShow()) << "nothing is sold";
}

TEST_F(Offers, ThreeWayOfferEndsAfterFirstPurchase) {
    auto& bundles = ThreeWayOfferModel::Instance();
    struct Case {
        const char* product;
        int64_t coins;
        size_t gifts;
    };
    int64_t end = Noon;
    for (auto [product, coins, gifts] : {Case{"small", 10, 1}, {"middle", 20, 2}, {"all", 70, 2}}) {
        StartAgain(end += Day);
        EXPECT_TRUE(bundles.CanShow()) << product;
        auto before = wallet.Coins();
        Rewards rewards;
        EXPECT_TRUE(bundles.TryResolve({.ProductId = product}, rewards));
        EXPECT_EQ(rewards.size(), gifts) << product;
        EXPECT_EQ(wallet.Coins(), before + coins) << product;
        EXPECT_FALSE(bundles.IsOfferActive()) << product;
        StartAgain(end);
        EXPECT_FALSE(bundles.IsOfferActive()) << product << " was bought, though the offer is still sent";
    }
}
