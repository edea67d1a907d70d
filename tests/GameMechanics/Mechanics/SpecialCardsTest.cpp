#include "../TestLevel.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/PairCard/PairCard.h"
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"

#include <gtest/gtest.h>

// Checks which card can be played onto which. The words are those of the level file.
TEST(SpecialCards, FitWasteCardsAccordingToTheirType) {
    constexpr auto RedJoker = R"("CardType": "Joker", "JokerFilter": {"FilterType": "Color", "TargetColor": "Red"})";
    constexpr auto RankJoker = R"("CardType": "Joker", "JokerFilter": {"FilterType": "Rank", "TargetRank": 5})";
    constexpr auto Strictly = R"("CardType": "StrictlyColor")", Suitless = R"("CardType": "SuitlessCard")";
    constexpr auto Double = R"("CardType": "DoubleCard")", DoubleJoker = R"("CardType": "DoubleJoker")";
    struct Case {
        const char *card, *rank, *waste, *wasteRank;
        bool plays;
    };
    for (auto [card, rank, waste, wasteRank, plays] : {
             Case{RedJoker, "AH", "", "9H", true},
             Case{RedJoker, "AH", "", "9S", false},
             Case{"", "4D", RedJoker, "AH", true},
             Case{"", "4S", RedJoker, "AH", false},
             Case{RankJoker, "AH", "", "5S", true},
             Case{RankJoker, "AH", "", "6S", false},
             Case{RankJoker, "AH", RedJoker, "AH", false},
             Case{DoubleJoker, "AH", "", "2C", true},
             Case{DoubleJoker, "AH", RedJoker, "AH", true},
             Case{DoubleJoker, "AH", RankJoker, "AH", false},
             Case{Double, "7H", "", "8S", true},
             Case{Double, "7H", "", "5S", true},
             Case{Double, "7H", "", "7S", true},
             Case{Double, "7H", "", "9S", false},
             Case{Double, "AH", "", "QS", true},
             Case{Strictly, "7S", "", "8C", true},
             Case{Strictly, "7S", "", "8H", false},
             Case{Strictly, "7S", Suitless, "8H", true},
             Case{"", "8H", Strictly, "7S", false},
             Case{Suitless, "7S", "", "8H", true},
         }) {
        TestLevel level;
        level.Put(1, rank).Change(Compose("{", card, "}"));
        level.Put(2, wasteRank, {200, 0}).Change(Compose("{", waste, "}")).Start({"2C"});
        for (int id : {1, 2})
            if (auto* ranked = level[id].AsRanked())
                ranked->SetRank(RankOf(id == 1 ? rank : wasteRank));
        level.engine->WastePileController.AddCardToWaste(level[2]);
        level.engine->RemoveElementFromTable(level[2]);
        EXPECT_EQ(level.Tap(1), plays) << card << " " << rank << " on " << waste << " " << wasteRank;
    }
}

TEST(Domino, GetsTwoDifferentRanks) {
    TestLevel level;
    level.Put(1, "5H").Change(R"({"CardType": "Domino", "isRigged": false})").Start({"2C"});
    auto ranks = level[1].AsRanked()->GetFullCardRankInfo();
    EXPECT_TRUE(ranks.Main && ranks.Secondary);
    EXPECT_NE(ranks.Main.Rank, ranks.Secondary.Rank);
}

constexpr auto Pot = R"({"CardType": "PairCard", "PairCardType": "WaterPot", "isRigged": false})";
constexpr auto Cactus = R"({"CardType": "PairCard", "PairCardType": "Cactus", "Parameter": 2, "isRigged": false})";

// A tap on a cactus or on a water pot removes this card, and the grown cactus takes the place of the other one. The bundle of extra cards
// below then opens at once.
TEST(PairCard, CactusGrowsAndUndoRestoresIt) {
    for (bool hasDough : {false, true}) {
        TestLevel level;
        if (hasDough)
            level.Put(R"({"ElementType": "Dough", "Id": 100, "Size": [400, 600]})");
        level.Put(1, "AH", {-90, 150}).Change(Cactus).Put(2, "AH", {90, 150}).Change(Pot).Put(3, "AH", {90, -150}).Change(Pot);
        level.Put(4, "AH", {-90, 140}, {1}).Change(R"({"CardType": "ExtraCards", "Parameter": 2, "isRigged": false})");
        level.Start({"2C", "3C", "4C"});
        level.Draw();
        auto start = level.State();
        int stock = level.engine->StockController.CardCount();
        level.Tap(1);
        auto cards = level.engine->TableController.GetTableCards();
        ASSERT_EQ(cards.size(), 2u) << "the grown cactus and a pot; the bundle has opened\n" << level.State();
        EXPECT_EQ(static_cast<PairCard*>(cards.back())->Level, 3);
        EXPECT_EQ(level.engine->StockController.CardCount(), stock + 2);
        level.Tap(cards.back()->Id);
        EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won);
        level.Undo();
        level.Undo();
        EXPECT_EQ(level.State(), start) << (hasDough ? "on a dough" : "");
    }
}

TEST(PairCard, GrownCactusTakesOverCardEffects) {
    TestLevel level;
    level.Put(1, "AH").Change(Cactus).Put(2, "AH", {200, 0}).Change(Pot).With(R"({"EffectType": "CardDealer"})").Put(3, "5H").Start({"2C"});
    auto start = level.State();
    level.Tap(1);
    auto& grown = *level.engine->TableController.GetTableCards().back();
    EXPECT_TRUE(grown.GetEffect(CardEffectType::CardDealer));
    EXPECT_EQ(grown.GetEffect(CardEffectType::CardDealer)->MyCard, &grown);
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

TEST(FanCard, BlowsTheNearestCardsAway) {
    TestLevel level;
    level.Put(1, "3H", {0, 0}).Put(2, "AH", {0, 20}, {1}).Change(R"({"CardType": "FanCard", "isRigged": false})");
    for (int i = 0; i < 4; ++i)
        level.Put(10 + i, "9H", {100.0f + 100 * i, 0});
    level.Put(20, "AH", {100, 20}, {10}).Change(R"({"CardType": "ExtraCards", "Parameter": 3, "isRigged": false})").Start({"2C"});
    auto start = level.State();
    EXPECT_TRUE(level.Tap(1));
    auto left = level.engine->TableController.GetTableCards();
    ASSERT_EQ(left.size(), 1u) << "what the wind uncovered has opened";
    EXPECT_EQ(left[0]->Id, 13) << "the farthest";
    EXPECT_EQ(level.engine->StockController.CardCount(), 3) << "once";
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

// If no card is in reach of the fan, nothing else would trigger the cards that it has uncovered.
TEST(FanCard, TriggersCardsBelowItWhenNoTargetIsInReach) {
    TestLevel level;
    level.Put(1, "3H").Put(2, "AH", {0, 20}, {1}).Change(R"({"CardType": "FanCard", "isRigged": false})");
    level.Put(3, "AH", {0, 40}, {2}).Change(R"({"CardType": "ExtraCards", "Parameter": 3, "isRigged": false})").Start({"2C"});
    auto start = level.State();
    level.Tap(1);
    EXPECT_EQ(level.engine->StockController.CardCount(), 3);
    EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won);
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

// Before the first move, only a tap triggers these cards.
TEST(SpecialCards, SelfActingCardsActWhenTapped) {
    for (auto* type : {"PropellerCard", "ZeppelinCard", "FanCard", "ExtraCards"}) {
        TestLevel level;
        level.Put(1, "9H").Put(2, "AH", {300, 0}).Change(Compose(R"({"CardType": ")", type, R"(", "Parameter": 3, "isRigged": false})"));
        level.Put(3, "9H", {600, 0}).Put(4, "AH", {600, 20}, {3}).Change(R"({"CardType": "PropellerCard", "isRigged": false})");
        level.Start({"2C"});
        auto start = level.State();
        EXPECT_FALSE(level.Tap(4)) << "it is covered";
        EXPECT_EQ(level.State(), start);
        EXPECT_TRUE(level.Tap(2)) << type;
        EXPECT_FALSE(level[2].InTable());
        EXPECT_EQ(level.engine->WastePileController.WasterCards.size(), 1u) << type << " is no card to play onto";
        EXPECT_TRUE(level.engine->StockController.CardCount() > 0 || !level[1].InTable()) << type;
        level.Undo();
        EXPECT_EQ(level.State(), start) << type;
    }
}

TEST(SpecialCards, RestrictBoostersPowerUpsAndCopters) {
    struct Case {
        const char* card;
        bool copter, trashCan, happyJoker, balloon, zeppelin;
    };
    for (auto [card, copter, trashCan, happyJoker, balloon, zeppelin] : {
             Case{R"("CardType": "Wildcard")", false, false, false, true, false},
             Case{R"("CardType": "Joker", "JokerFilter": {"FilterType": "Suit"})", true, true, true, true, true},
             Case{R"("CardType": "Joker")", true, true, false, true, true},
             Case{R"("CardType": "DoubleJoker")", true, true, false, true, true},
             Case{R"("CardType": "FanCard")", false, true, true, true, true},
             Case{R"("CardType": "ExtraCards", "Parameter": 1)", false, false, false, false, false},
             Case{R"("CardType": "PairCard")", false, false, false, false, false},
             Case{R"("CardType": "Domino")", true, true, true, true, true},
         }) {
        TestLevel level;
        level.Put(1, "AH").Change(Compose(R"({"isRigged": false, )", card, "}")).Put(2, "9H", {0, 0}, {}).Start({"2C"});
        EXPECT_EQ(level[1].CanBeUsedByPropeller(), copter) << card;
        EXPECT_EQ(level[1].CanBeUsedByBooster(RewardType::TrashCan), trashCan) << card;
        EXPECT_EQ(level[1].CanBeUsedByBooster(RewardType::HappyJoker), happyJoker) << card;
        EXPECT_EQ(level[1].CanBeUsedByPowerUp(RewardType::BalloonPowerUp), balloon) << card;
        EXPECT_EQ(level[1].CanBeUsedByPowerUp(RewardType::ZeppelinPowerUp), zeppelin) << card;
    }
}

TEST(RandomCard, IsOneOfItsOptions) {
    TestLevel level;
    level.Put(7, "AH").Change(R"({"CardType": "Random", "isRigged": false, "RandomCardOptions": [{"CardType": "DoubleJoker"}]})");
    level.Start({"2C"});
    EXPECT_EQ(level[7].CardType(), CardType::DoubleJoker);
    EXPECT_TRUE(level.Tap(7));
}

TEST(Wildcard, PurchaseIsRefundedAfterUndo) {
    struct Purse : LevelContext {
        void ReturnWildcard(WildcardBuyType type, int64_t price) override { returned = type == WildcardBuyType::Buy ? price : -1; }
        int64_t returned = 0;
    } purse;
    TestLevel level;
    level.Put(1, "9H").Start({"2C"});
    SolitaireEngine engine(purse, FreeRandom(1));
    level.config.LevelWallet.WildcardFree = 1;
    engine.Initialize(level.config);
    LogicExecutor executor(engine);
    executor.ExecuteUserAction(engine.Make<StockAction>(false));
    auto start = DescribeLevel(engine);
    engine.WildcardLogicController.FreeAmount = 0;
    for (auto type : {WildcardBuyType::Buy, WildcardBuyType::Free}) {
        executor.ExecuteUserAction(engine.Make<BuyWildcardAction>(type, 1200));
        EXPECT_EQ(engine.WastePileController.GetTopItem()->CardType(), CardType::Wildcard);
        executor.ExecuteUserAction(*engine.UndoLogicController.RemoveLastAction());
        EXPECT_EQ(purse.returned, type == WildcardBuyType::Buy ? 1200 : -1);
    }
    EXPECT_EQ(DescribeLevel(engine), start) << "the free one is back";
}

TEST(LevelFile, ReportsInvalidPairCardsAndExtraCards) {
    struct Case {
        std::vector<const char*> cards;
        const char* fault;
    };
    for (auto& [cards, fault] :
         {Case{{Cactus, Pot, Pot}, ""}, Case{{Cactus, Pot}, "There are missing WaterPots! (1)"},
          Case{{Cactus, Pot, Pot, Pot}, "There are more WaterPots than needed! (1)"},
          Case{{R"({"CardType": "PairCard", "PairCardType": "Cactus", "Parameter": 0, "isRigged": false})", Pot, Pot, Pot, Pot},
               "There is no cactus of level 0!"},
          Case{{R"({"CardType": "PairCard", "Parameter": 3, "isRigged": false, "EffectsList": [{"EffectType": "Freeze", "Parameter": 1}]})",
                Pot},
               "Freeze can not be put on Pair Card!"},
          Case{{R"({"CardType": "ExtraCards", "isRigged": false})"}, "Amount of cards not set for ExtraCardSpawner!"}}) {
        TestLevel level;
        for (size_t i = 0; i < cards.size(); ++i)
            level.Put(static_cast<int>(i) + 1, "AH").Change(cards[i]);
        LevelSettings settings;
        settings.Input = level.config.LevelSettings;
        EXPECT_EQ(settings.FindFault(), fault);
    }
}
