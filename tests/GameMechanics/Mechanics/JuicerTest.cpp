#include "../TestLevel.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalsController.h"
#include "GameMechanics/TableElements/CollectingElement.h"

#include <gtest/gtest.h>

namespace {
constexpr const char *Banana = R"({"EffectType": "JuiceIngredient"})",
                     *Strawberry = R"({"EffectType": "JuiceIngredient", "JuiceIngredientType": "Strawberry"})";

std::string Juicer(int id, const char* fruit, int amount, const char* more = "") {
    return Compose(R"({"ElementType": "Juicer", "Id": )", id, R"(, "IngredientType": ")", fruit, R"(", "Amount": )", amount, more, "}");
}

struct JuicerLevel : TestLevel {
    // Describes how much fruit has arrived, or returns "gone" once the juicer is full.
    std::string In(int id) {
        auto& juicer = static_cast<CollectingElement&>(engine->TableController.GetElement(id));
        return juicer.InTable() ? juicer.Describe() : "gone";
    }
    std::string Fruit() {
        std::string ids;
        for (auto* card : engine->TableController.GetTableCards())
            if (card->GetEffect(CardEffectType::JuiceIngredient))
                ids += Compose(ids.empty() ? "" : " ", card->Id);
        return ids;
    }
};
}  // namespace

TEST(Juicer, LeavesWhenFullAndUncoversCardsBelow) {
    JuicerLevel level;
    level.Put(1, "7H", {}, {100}).Put(Juicer(100, "Banana", 2)).Put(Juicer(101, "Strawberry", 1));
    level.Put(2, "5S").With(Banana).Put(3, "6H").With(Banana).Put(4, "7S").With(Strawberry);
    level.Start({"4H"});
    auto start = level.State();
    level.Tap(2);
    EXPECT_EQ(level.In(100), "1 of 2");
    EXPECT_FALSE(level[1].IsOpen());
    level.Tap(3);
    EXPECT_EQ(level.In(100), "gone");
    EXPECT_TRUE(level[1].IsOpen());
    level.Undo();
    EXPECT_EQ(level.In(100), "1 of 2");
    EXPECT_FALSE(level[1].IsOpen());
    level.Tap(3);
    level.Tap(4);
    EXPECT_EQ(level.In(101), "gone");
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(Juicer, OpenJuicersGetFruitFirst) {
    JuicerLevel level;
    level.Put(Juicer(100, "Banana", 1, R"(, "BlockedBy": [9])")).Put(Juicer(101, "Banana", 1)).Put(Juicer(102, "Banana", 1));
    level.Put(1, "5S").With(Banana).Put(2, "6H").With(Banana).Put(3, "7S").With(Banana).Put(9, "KS");
    level.Start({"4H"});
    auto juicers = [&] { return Compose(level.In(100), ", ", level.In(101), ", ", level.In(102)); };
    level.Tap(1);
    EXPECT_EQ(juicers(), "0 of 1, gone, 0 of 1");
    level.Tap(2);
    EXPECT_EQ(juicers(), "0 of 1, gone, gone");
    level.Tap(3);
    EXPECT_EQ(juicers(), "gone, gone, gone") << "a covered one, since there is no other";
}

// Fruit can arrive late if a copter brings it.
TEST(Juicer, KeepsLateFruitWhenOlderFruitIsUndone) {
    JuicerLevel level;
    level.Put(1, "7H", {}, {100}).Put(Juicer(100, "Banana", 2)).Put(2, "5S").With(Banana).Start({"4H"});
    auto& juicer = static_cast<CollectingElement&>(level.engine->TableController.GetElement(100));
    level.Tap(2);
    juicer.AddItem();
    EXPECT_EQ(level.In(100), "gone");
    level.Undo();
    EXPECT_EQ(level.In(100), "1 of 2");
    EXPECT_FALSE(level[1].IsOpen());
    juicer.RemoveItem();
    EXPECT_EQ(level.In(100), "0 of 2");
}

TEST(Juicer, GetsFruitOfCardWhoseBombExplodes) {
    JuicerLevel level;
    level.Put(1, "KH", {}, {100}).Put(Juicer(100, "Banana", 1));
    level.Put(2, "KS", {400, 0}).With(R"({"EffectType": "Bomb", "Parameter": 1})").With(Banana).Put(3, "5S");
    level.Start({"4H", "4S"});
    auto start = level.State();
    level.Tap(3);
    EXPECT_EQ(level.In(100), "gone");
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

// The bundle of extra cards below the juicer is the last card, so no later move could open it.
TEST(Juicer, OpensExtraCardsBelowItWhenFull) {
    JuicerLevel level;
    level.Put(1, "KH", {}, {100}).Change(R"({"CardType": "ExtraCards", "Parameter": 3, "isRigged": false})");
    level.Put(Juicer(100, "Banana", 1)).Put(2, "5S").With(Banana).Start({"4H"});
    auto start = level.State();
    level.Tap(2);
    EXPECT_EQ(level.engine->StockController.CardCount(), 3);
    EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(Juicer, PlacesRandomFruitOnPlayableCardsOnly) {
    constexpr auto Random = R"(, "isRandom": true)";
    for (int seed = 1; seed <= 20; ++seed) {
        JuicerLevel level;
        level.config.Seed = seed;
        level.Put(1, "KH", {}, {2}).Put(2, "KH", {}, {100}).Put(3, "KH", {}, {101});
        level.Put(Juicer(100, "Banana", 5, Random)).Put(Juicer(101, "Banana", 1, Random));
        level.Put(4, "5S").Put(5, "6S").Put(6, "KS").With(R"({"EffectType": "Bomb", "Parameter": 9})");
        level.Put(7, "KS").Change(R"({"CardType": "DoubleCard"})").Start({"4H"});
        EXPECT_EQ(level.Fruit(), "4 5");
        EXPECT_EQ(level.In(100), "0 of 2");
        EXPECT_EQ(level.In(101), "gone") << "nothing was left for it";
        EXPECT_TRUE(level[3].IsOpen());
        level.engine->Rule<LevelGoalsController>().Initialize();
        auto& goals = level.engine->Rule<LevelGoalsController>().Goals;
        ASSERT_EQ(goals.size(), 3);
        EXPECT_EQ(goals[1].Kind->GoalsType, LevelGoalsType::BananaJuicer);
        EXPECT_EQ(goals[1].Amount, 2);
    }
}

// Cards that lie under the juicer or the mailbox, or under a card that does, must get neither fruit nor letters. Otherwise neither element
// could ever be filled, because each might cover the fruit or letters that they need.
TEST(Juicer, PlacesNoFruitBelowCollectingElements) {
    for (int seed = 1; seed <= 20; ++seed) {
        JuicerLevel level;
        level.config.Seed = seed;
        level.Put(1, "KH", {}, {2}).Put(2, "KH", {}, {100}).Change(R"({"CardType": "DoubleCard", "isRigged": false})");
        level.Put(3, "KH", {}, {4}).Put(4, "KH", {}, {101}).Change(R"({"CardType": "FanCard", "isRigged": false})");
        level.Put(Juicer(100, "Banana", 9, R"(, "isRandom": true)")).Put(R"({"ElementType": "Mailbox", "Id": 101, "Amount": 9})");
        level.Put(5, "5S").Put(6, "5S").Start({"4H"});
        EXPECT_EQ(level.Fruit(), "5 6");
        EXPECT_EQ(level.In(101), "gone") << "nothing was left for the mailbox";
    }
}

TEST(Juicer, ReportsInvalidSettings) {
    auto fault = [](const std::string& juicer, const char* card = "{}") {
        TestLevel level;
        level.Put(juicer).Put(1, "5S").With(Banana).Put(2, "6S").With(Banana).Change(card);
        LevelSettings settings;
        settings.Input = level.config.LevelSettings;
        return settings.FindFault();
    };
    EXPECT_EQ(fault(Juicer(100, "Banana", 2)), "");
    EXPECT_EQ(fault(Juicer(100, "Banana", 3)), "Juicer does not have enough ingredients on the table! (Banana (2 / 3)");
    EXPECT_EQ(fault(Juicer(100, "Strawberry", 0)), "Missing Juicer for ingredient Banana");
    EXPECT_EQ(fault(Juicer(0, "Banana", 2)), "Id is 0 for some elements. Please re-save it!");
    for (int amount : {0, -1})
        EXPECT_EQ(fault(Juicer(100, "Banana", amount, R"(, "isRandom": true)")), "Amount must be greater than zero");
    for (auto* type : {"FanCard", "ExtraCards", "PropellerCard", "ZeppelinCard", "PairCard", "CardCollector"})
        EXPECT_EQ(fault(Juicer(100, "Banana", 2), Compose(R"({"CardType": ")", type, R"("})").c_str()),
                  "Fruit can only be placed on cards that are played!");
}
