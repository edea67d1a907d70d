#include "Features/Market/MarketModel.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/Player.h"
#include "Utility/Log.h"

namespace {
// Sells two wildcards for 100 coins each. For real money it sells an undo and a pack of two undos, which share a product.
class MarketEvent : public Player {
protected:
    MarketEvent() {
        ReachLevel(84);
        Receive(7, Noon + Day);
    }

    void Receive(int64_t id, int64_t end, std::string_view assortment = R"({
            "tier1": [{"id": 1, "reward": {"RewardType": "Wildcard", "Amount": 1}, "count": 2, "coins": 100}],
            "tier3": [{"id": 2, "reward": {"RewardType": "Undo", "Amount": 1}, "count": 1, "productId": "undo"},
                      {"id": 3, "reward": {"RewardType": "Undo", "Amount": 2}, "count": 2, "productId": "undo"}]})") {
        market.OnSyncResponse({Json::Parse(
            Compose(R"({"market": {"id": )", id, R"(, "endTimestamp": )", end, R"(, "unlockLevel": 83, "template": )", assortment, "}}"))});
    }
    const MarketReward& Wildcard() { return market.CurrentTemplate()->tier1[0]; }
    const MarketReward& TwoUndos() { return market.CurrentTemplate()->tier3[1]; }
    int64_t Pay(const char* product = "undo") {
        auto undos = wallet.Wallet().UndoWallet.Amount;
        Rewards rewards;
        return market.TryResolve({.ProductId = product}, rewards) ? wallet.Wallet().UndoWallet.Amount - undos : -1;
    }

    MarketModel& market = MarketModel::Instance();
};
}  // namespace

TEST_F(MarketEvent, LimitsPurchasesOfEachItem) {
    ASSERT_TRUE(market.Show());
    auto coins = wallet.Coins(), wildcards = wallet.Wallet().WildcardWallet.Amount;
    for (int left : {1, 0}) {
        market.BuyForCoins(Wildcard());
        EXPECT_EQ(market.GetAvailable(Wildcard()), left);
    }
    EXPECT_EQ(wallet.Coins(), coins - 200);
    EXPECT_EQ(wallet.Wallet().WildcardWallet.Amount, wildcards + 2);
    EXPECT_EQ(market.Market()->boughtOffers, (std::vector<int32_t>{1, 1}));
}

TEST_F(MarketEvent, PaymentGivesTappedItemOrFirstAvailableOne) {
    EXPECT_EQ(Pay("something"), -1);
    EXPECT_TRUE(market.FindPurchasePromise("undo"));
    market.MarkForShopping(TwoUndos());
    EXPECT_EQ(market.FindPurchasePromise("undo")->rewards[0].Amount, 2);
    Receive(7, Noon + Day);  // arrives while the store asks for the payment
    {
        Screen screen;
        market.KeepWhileOpen(screen);
        Receive(8, Noon + Day);
        EXPECT_EQ(market.Market()->id, 7) << "the market must not change while the player looks at it";
    }
    for (int undos : {2, 1, 2, -1})
        EXPECT_EQ(Pay(), undos);
    EXPECT_FALSE(market.FindPurchasePromise("undo"));
}

TEST_F(MarketEvent, ReportsCoinsWhenAlbumPackWasConverted) {
    Receive(7, Noon + Day,
            R"({"tier3": [{"id": 4, "reward": {"RewardType": "CollectionPiece", "Amount": 2}, "count": 1, "productId": "pack"}]})");
    Rewards rewards;
    ASSERT_TRUE(market.TryResolve({.ProductId = "pack"}, rewards));
    EXPECT_EQ(rewards[0].RewardType, RewardType::Coins) << "there is no album";
}

TEST_F(MarketEvent, IsClosedUntilServerSendsItems) {
    struct Case {
        const char* what;
        int64_t id, end;
        const char* assortment;
        bool isOpen;
        size_t bought;
    };
    auto full = ToJson(*market.CurrentTemplate());
    const Case cases[] = {
        {"longer", 7, Noon + 2 * Day, full.c_str(), true, 1},
        {"another one", 8, Noon + Day, full.c_str(), true, 0},
        {"another one that is over", 8, Noon - 1, full.c_str(), false, 1},
        {"nothing to sell", 7, Noon + Day, "{}", false, 1},
    };
    for (auto& [what, id, end, assortment, isOpen, bought] : cases) {
        Receive(9, Noon + Day);
        Receive(7, Noon + Day);
        market.BuyForCoins(Wildcard());
        market.Market()->Template = {};  // as after loading a save
        EXPECT_FALSE(market.Show());
        EXPECT_TRUE(market.ShouldSync(LiveEventSyncReason::TimePassed));
        EXPECT_EQ(Pay(), -1);
        Receive(id, end, assortment);
        EXPECT_EQ(market.Show(), isOpen) << what;
        EXPECT_EQ(market.ShouldSync(LiveEventSyncReason::TimePassed), !isOpen) << what;
        EXPECT_EQ(market.Market()->boughtOffers.size(), bought) << what;
    }
}
