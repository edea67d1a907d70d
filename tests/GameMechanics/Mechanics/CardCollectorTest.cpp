#include "../TestLevel.h"

#include "GameMechanics/Mechanics/CardCollector/CardCollector.h"

#include <gtest/gtest.h>

namespace {
constexpr auto Red = R"("hitCondition": {"FilterType": "Color", "TargetColor": "Red"})";

std::string Collector(std::string_view settings) {
    return Compose(R"({"isRigged": false, "CardType": "CardCollector", "CardCollectorSettings": {)", settings, "}}");
}
}  // namespace

TEST(CardCollector, TakesMatchingWasteCardsThenReleasesCards) {
    TestLevel level;
    level.Put(1, "AH").Change(Collector(Compose(Red, R"(, "hitCount": 3, "spawnAmount": 2)"))).Put(2, "9H", {300, 0});
    level.Start({"4S", "4H", "6S", "2D", "7H"});
    auto& stock = level.engine->StockController;
    auto start = level.State();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(level.engine->WastePileController.GetTopItem()->AsRanked()->RankInfo, RankOf("2D")) << "drawn onto the empty waste";
    EXPECT_TRUE(level.Tap(1));
    EXPECT_FALSE(level.Tap(1)) << "a black six";
    level.Draw();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_FALSE(level[1].InTable());
    EXPECT_EQ(stock.CardCount(), 3);
    level.Undo();
    EXPECT_EQ(static_cast<CardCollector&>(level[1]).HitCount, 2);
    EXPECT_EQ(stock.CardCount(), 1);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(CardCollector, SendsCoptersWhenItReleasesPropellerCards) {
    TestLevel level;
    level.Put(1, "AH").Change(Collector(Compose(Red, R"(, "hitCount": 1, "spawnAmount": 3, "spawnCardType": "PropellerCard")")));
    level.Put(2, "9H", {300, 0}).Put(3, "QS", {-300, 0}).Start({"4S", "7H"});
    auto start = level.State();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_TRUE(level.engine->TableController.GetTableCards().empty()) << "there is no card left for the third copter";
    EXPECT_EQ(level.engine->StockController.CardCount(), 2);
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

// The collector may take the last card of the waste when the stock is empty. Then the first card that it releases is drawn at once. An undo
// must remove this card, too.
TEST(CardCollector, RefillsAnEmptyStock) {
    TestLevel level;
    level.Put(1, "AH").Change(Collector(Compose(Red, R"(, "hitCount": 1, "spawnAmount": 2)"))).Put(2, "9H", {300, 0}).Start({"7H"});
    auto start = level.State();
    level.Tap(1);
    EXPECT_EQ(level.engine->StockController.CardCount(), 1);
    EXPECT_EQ(level.engine->WastePileController.WasterCards.size(), 1u);
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

// With an empty stock, no card could go into the collector any more. So the move that removes the last other card wins the level.
TEST(CardCollector, ReleasesItsCardsWhenNothingElseIsLeft) {
    struct Case {
        const char* last;
        int tapped;
    };
    for (auto [last, tapped] : {Case{"", 2}, Case{R"({"isRigged": false, "CardType": "FanCard"})", 3},
                                Case{R"({"isRigged": false, "CardType": "ExtraCards", "Parameter": 1})", 3},
                                Case{R"({"isRigged": false, "CardType": "PairCard", "PairCardType": "Cactus", "Parameter": 3})", 2}}) {
        TestLevel level;
        for (int id : {10, 11})
            level.Put(id, "AH", {-200.0f * static_cast<float>(id - 9), 0}).Change(Collector(Compose(Red, R"(, "spawnAmount": 2)")));
        level.Put(2, "8S", {200, 0}, {});
        if (*last)
            level.Change(last);
        if (tapped == 3)
            level.Put(3, "8S", {200, 20}).config.LevelSettings.Board.allTableObjects[2]->BlockedBy = {3};
        else if (*last)
            level.Put(3, "AH", {200, 200}).Change(R"({"isRigged": false, "CardType": "PairCard", "PairCardType": "WaterPot"})");
        level.Start({"7H"});
        auto start = level.State();
        EXPECT_TRUE(level.Tap(tapped)) << last;
        EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won) << last << "\n" << level.State();
        EXPECT_GE(level.engine->StockController.CardCount(), 4) << last;
        level.Undo();
        EXPECT_EQ(level.State(), start) << last;
    }
}

// An element that leaves the table together with its cards must not keep a collector waiting.
TEST(CardCollector, ReleasesItsCardsEvenWhenElementHidesIt) {
    for (auto element : {
             R"({"ElementType": "WindowBlinds", "Id": 5, "Size": [500, 500], "BlockingCards": [10, 11]})",
             R"({"ElementType": "IceArea", "Id": 5, "Size": [500, 500], "LayerCount": 1})",
             R"({"ElementType": "Slider", "Id": 5, "Size": [800, 300], "LeftPosition": [-200, 0], "RightPosition": [200, 0]})",
             R"({"ElementType": "Dough", "Id": 5, "Size": [800, 300]})",
         }) {
        TestLevel level;
        level.Put(10, "AH", {-200, 0}).Change(Collector(Red)).Put(11, "AH", {200, 0}).Change(Collector(Red));
        level.Put(2, "8S", {0, 400}).Put(element).Start({"7H"});
        auto start = level.State();
        EXPECT_TRUE(level.Tap(2));
        EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won) << element << "\n" << level.State();
        level.Undo();
        EXPECT_EQ(level.State(), start) << element;
    }
}

TEST(CardCollector, LeavesTableTogetherWithBushBelowIt) {
    TestLevel level;
    level.Put(R"({"ElementType": "Bush", "Id": 5, "Size": [300, 300]})");
    level.Put(10, "AH").Change(Collector(Red)).Put(2, "8S", {400, 0}).Start({"7H"});
    auto start = level.State();
    EXPECT_TRUE(level.Tap(2));
    EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won) << level.State();
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

TEST(CardCollector, ReportsInvalidSettings) {
    struct Case {
        std::string settings;
        const char* fault;
    };
    for (auto& [settings, fault] : {
             Case{Red, ""},
             Case{R"("isRandomColor": true)", ""},
             Case{R"("spawnAmount": 2)", "You need to define the hit condition of Card Collector!"},
             Case{Compose(Red, R"(, "spawnAmount": -1)"), "You need bigger spawn amount for Card Collector"},
             Case{Compose(Red, R"(, "hitCount": -1)"), "Hit Count must be bigger than 0!"},
             Case{Compose(Red, R"(, "spawnAmount": 1000000000)"), "A Card Collector can release at most 100 cards!"},
             Case{Compose(Red, R"(, "spawnCardType": "Broom")"), "Can not choose Booster for Card Collector Spawner!"},
             Case{Compose(Red, R"(, "spawnCardType": "PairCard")"), "A Card Collector can not release PairCard!"},
         }) {
        TestLevel level;
        level.Put(1, "AH").Change(Collector(settings));
        LevelSettings file;
        file.Input = level.config.LevelSettings;
        EXPECT_EQ(file.FindFault(), fault);
    }
}
