#include "Customer.h"
#include "Features/CardGames/BlackJackModel.h"
#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Features/TreasuryOffer/CardTreasuryOfferModel.h"
#include "Records/Rewards/RewardSource.h"
#include "View/CardGames/BlackJackEventPopup.h"
#include "View/CardGames/LuckyGuessEventPopup.h"
#include "View/LiveEvents/LiveEventPopups.h"
#include "View/MiniGames/MiniGameMilestonesInfoPopup.h"
#include "View/Offers/EventOfferPopup.h"

namespace {
// A player of one of the two card games, with plenty of its currency.
class CardPlayer : public Customer {
public:
    enum class Game { LuckyGuess, BlackJack };
    static constexpr Game Games[] = {Game::LuckyGuess, Game::BlackJack};

    explicit CardPlayer(Game game)
        : Customer({game == Game::LuckyGuess ? "luckyGuess" : "blackJack"}),
          game(game),
          icon(game == Game::LuckyGuess ? "LuckyGuess" : "BlackJack") {
        RewardType currency = game == Game::LuckyGuess ? RewardType::LuckyGuessClover : RewardType::BlackJackCurrency;
        Reward{currency, 1000, 0, {}}.Assign(RewardSource::Debug);
        WaitUntilIdle();
        Open();
    }
    CardGameModel& Model() {
        return game == Game::LuckyGuess ? static_cast<CardGameModel&>(LuckyGuessEventModel::Instance()) : BlackJackModel::Instance();
    }
    void Open() {
        table = game == Game::LuckyGuess ? Ref<Popup>(LuckyGuessEventPopup::Show()) : Ref<Popup>(BlackJackEventPopup::Show());
        Wait(1);
    }
    void EndEvent() {
        int64_t now = GameTime::UtcNowTimestamp();
        if (game == Game::LuckyGuess)
            LuckyGuessEventModel::Instance().State()->EndTimestamp = now;
        else
            BlackJackModel::Instance().State()->EndTimestamp = now;
    }
    void TapOn(const char* name) { Tap(*table->Object().FindDescendant(name)); }
    // Checks that the popup looks like a newly opened one.
    void ExpectScreenMatchesRules() {
        for (int calm = 0; calm < 5; ++calm) {
            Wait(1);
            if (PopupManager::Instance().TopPopup() != table) {
                ClosePopup();
                calm = 0;
            }
        }
        auto shown = table;
        if (auto gone = shown->Object().FindDescendant("Slot0"))
            gone->DestroyChildren();  // cards that have left the row
        Open();
        EXPECT_EQ(SameLook::Difference(*shown->mainHolder, *table->mainHolder), "");
        shown->Close();
    }

    const Game game;
    const char* const icon;
    Ref<Popup> table;
};
}  // namespace

TEST(CardGames, FinishMoveBehindInfoPopupAndWhenClosedEarly) {
    for (auto game : CardPlayer::Games) {
        CardPlayer player(game);
        int32_t start = player.Model().Currency();
        const char* move = game == CardPlayer::Game::LuckyGuess ? "Higher" : "Deal";
        for (int cards = 1; cards <= 20; ++cards) {
            player.TapOn(move);
            player.Wait(0.2f);
            player.TapOn("Info");
            player.Wait(2.5f);
            EXPECT_EQ(player.Model().Currency(), start - 2 * cards + 1);
            player.ExpectScreenMatchesRules();
            player.TapOn(move);
            player.Wait(0.3f);
            player.table->Close();
            player.Open();
            player.ExpectScreenMatchesRules();
        }
        EXPECT_EQ(errors, "");
    }
}

TEST(CardGames, PopupMatchesModelAfterRandomTapsAndEndOfEvent) {
    for (auto game : CardPlayer::Games) {
        CardPlayer player(game);
        int64_t id = player.Model().Id();
        int32_t start = player.Model().Currency();
        for (int i = 0; i < 400; ++i) {
            if (i == 200)
                player.Receive({game == CardPlayer::Game::LuckyGuess ? "luckyGuess" : "blackJack"}, 120);
            if (i == 300)
                player.EndEvent();
            if (!player.table)
                player.Open();
            Input::Tap(player.AnyButton());
            player.Wait(static_cast<float>(player.random.Range(1, 10)) * 0.1f);
            if (player.random.Range(0, 8) == 0)
                player.ClosePopup();
        }
        if (!player.table)
            player.Open();
        player.ExpectScreenMatchesRules();
        EXPECT_LT(player.Model().Currency(), start);
        player.table->Close();
        player.Receive({game == CardPlayer::Game::LuckyGuess ? "luckyGuess" : "blackJack"}, 180);
        EXPECT_NE(player.Model().Id(), id);
        EXPECT_EQ(player.Model().Currency(), 5);
        player.WaitUntilIdle();
        player.TapPlay();
        EXPECT_TRUE(PopupManager::Instance().GetPopup<StartLevelPopup>());
        EXPECT_EQ(errors, "");
    }
}

TEST(CardGames, OfferClosesOnlyAfterItsOwnPurchase) {
    for (auto game : CardPlayer::Games) {
        CardPlayer player(game);
        player.table->Close();
        int32_t before = player.Model().Currency();
        auto button = std::string(player.icon) + "Offer";
        player.Tap(*player.FindShown(button));
        auto popup = player.WaitForPopup<EventOfferPopup>();
        ASSERT_TRUE(popup);
        PaymentModel::Instance().OnSuccess.Raise({.ProductId = "something else"}, {});
        EXPECT_TRUE(popup);
        player.Buy("Buy", StoreAnswer::Refused);
        if (PopupManager::Instance().TopPopup() != popup)
            player.ClosePopup();
        ASSERT_TRUE(popup);
        player.Buy("Buy", StoreAnswer::Bought);
        player.ClaimRewards();
        EXPECT_FALSE(popup);
        EXPECT_EQ(player.Model().Currency(), before + 20);
        EXPECT_FALSE(player.FindShown(button)->IsActive());
        EXPECT_EQ(errors, "");
    }
}

TEST(CardGames, OfferHidesBuyButtonAfterItsEnd) {
    Customer player({"luckyGuess"});
    auto offer = *LuckyGuessEventModel::Instance().FindOffer();
    offer.endTimestamp = GameTime::UtcNowTimestamp() + 3 * Millis::Second;
    auto popup = EventOfferPopup::Show("UI/Popup/HomeScreen/LuckyGuessEvent/LuckyGuessOfferPopup", offer);
    player.Wait(2);
    EXPECT_TRUE(player.FindShown("Buy")->IsActive());
    player.Wait(3);
    EXPECT_TRUE(popup);
    EXPECT_FALSE(player.FindShown("Buy")->IsActive());
    EXPECT_EQ(errors, "");
}

TEST(CardGames, MilestonesPopupShowsStateOfEachGift) {
    CardPlayer player(CardPlayer::Game::LuckyGuess);
    LuckyGuessEventModel::Instance().State()->MilestoneIndex = 2;
    auto list = MiniGameMilestonesInfoPopup::Show(player.Model());
    player.Wait(1);
    std::string look;
    for (int row = 0; row < 6; ++row)
        if (auto shown = list->lstMilestones->RowOf(row)) {
            auto& gift = shown->Object().Get<MiniGameMilestoneRenderer>().operator*();
            look += Compose(gift.lblIndex->text,
                            gift.imgCheck->IsActive()  ? " has"
                            : gift.imgLock->IsActive() ? " locked"
                                                       : " next",
                            gift.chestImage->Object().IsActive() ? " chest; " : "; ");
        }
    EXPECT_NE(look.find("5 locked chest; 4 locked chest; 3 next; 2 has; 1 has; "), std::string::npos) << look;
    EXPECT_EQ(errors, "");
}
