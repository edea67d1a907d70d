#include "Features/Offers/OnePlusOneOfferModel.h"
#include "Model/Player.h"
#include "Utility/Log.h"

namespace {
class Offers : public Player {
protected:
    Offers() { Reach(89); }

    void Hear(std::string_view offers) {
        LiveEventSyncResponse response;
        response.members = Json::Parse(offers);
        model.OnSyncResponse(response);
    }
    void Run(int64_t end) {
        Hear(Compose(R"({"offersMsg": {"onePlusOneOffer": {"endTimestamp": )", end, R"(, "offersSettings": {"EnabledFromLevel": 88,
            "PaidRewards": [{"RewardType": 1, "Amount": 100}], "FreeRewards": [{"RewardType": 1, "Amount": 20}], "ProductId": "two"}}}})"));
    }
    bool Buy(const char* product) {
        Rewards rewards;
        return model.TryResolve({.ProductId = product}, rewards);
    }

    OnePlusOneOfferModel& model = OnePlusOneOfferModel::Instance();
};
}  // namespace

TEST_F(Offers, AreKnownByTheirEnd) {
    Run(Noon + Day);
    EXPECT_TRUE(model.CanShow());
    auto coins = wallet.Coins();
    EXPECT_FALSE(Buy("one"));
    EXPECT_TRUE(Buy("two"));
    EXPECT_EQ(wallet.Coins(), coins + 120);
    Run(Noon + Day);
    EXPECT_FALSE(model.IsOfferActive()) << "bought is bought";
    Hear("{}");
    EXPECT_TRUE(model.Offer());
    Run(Noon + 2 * Day);
    EXPECT_TRUE(model.CanShow());
    Run(Noon - 1);
    EXPECT_FALSE(model.IsOfferActive());
    EXPECT_TRUE(Buy("two")) << "paid late";
    Hear(R"({"offersMsg": {}})");
    EXPECT_FALSE(model.Offer());
    EXPECT_FALSE(Buy("two"));
}
