#include "../TestLevel.h"

#include "GameMechanics/DeadEndCheck.h"

#include <gtest/gtest.h>

namespace {
constexpr const char* Red = R"({"CardFilter": {"TargetColor": "Red"}})";
constexpr const char* Hearts = R"({"CardFilter": {"FilterType": "Suit", "TargetSuit": "Hearts"}})";
constexpr const char* InCloud = R"({"EffectType": "SemaphoreCloudHiddenEffect"})";

// Card 9 lies in the cloud. The semaphore has two conditions, shown as balls of yarn: a red card and a heart. A played card removes the
// first ball that it fits.
struct YarnLevel : TestLevel {
    YarnLevel() {
        PutYarn(100, Compose(Red, ", ", Hearts));
        Put(R"({"ElementType": "SemaphoreCloud", "Id": 200, "BlockingElements": [9]})").Put(9, "9S").With(InCloud);
    }
    void PutYarn(int id, std::string_view conditions) {
        Put(Compose(R"({"ElementType": "Semaphore", "Id": )", id, R"(, "CloudsId": 200, "Conditions": [)", conditions, "]}"));
    }
    int Balls(int yarn = 100) { return engine->TableController.GetElement(yarn).GoalCount(); }
    bool IsCloudy() { return engine->TableController.GetElement(200).InTable(); }
};
}  // namespace

TEST(Semaphore, RemovesCloudWhenAllConditionsAreMet) {
    YarnLevel level;
    level.Put(1, "3S").Put(2, "4H").Put(3, "5D").Put(4, "6H").Start({"2S"});
    auto start = level.State();
    level.Tap(1);
    EXPECT_EQ(level.Balls(), 2) << "a black card";
    level.Tap(2);
    EXPECT_EQ(level.Balls(), 1) << "one ball takes it, though it fits both";
    level.Tap(3);
    EXPECT_EQ(level.Balls(), 1) << "the other one wants hearts";
    EXPECT_FALSE(level[9].CanPlay());
    EXPECT_FALSE(level[9].CanBeUsedByBooster({}));
    auto before = level.State();
    level.Tap(4);
    EXPECT_FALSE(level.IsCloudy());
    EXPECT_TRUE(level[9].CanPlay());
    EXPECT_FALSE(level.engine->TableController.GetElement(100).InTable());

    level.Undo();
    EXPECT_EQ(level.State(), before);
    EXPECT_FALSE(level[9].CanPlay());
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

// For a solver the order stays the same, because its solutions must be repeatable.
TEST(Semaphore, TriesRestoredConditionLastExceptInSolver) {
    for (bool isSolver : {false, true}) {
        YarnLevel level;
        level.Put(1, "3H").Put(2, "4D").Start({"2S"});
        level.engine->OnlyLogic = isSolver;
        level.Tap(1);
        level.Undo();
        level.Tap(1);
        level.Tap(2);
        EXPECT_EQ(level.Balls(), isSolver ? 1 : 0);
    }
}

TEST(Semaphore, OnlyOneSemaphoreCatchesEachCard) {
    YarnLevel level;
    level.PutYarn(101, Red);
    level.Put(1, "3H").Put(2, "4D").Put(3, "5H").Start({"2S"});
    level.Tap(1);
    EXPECT_EQ(level.Balls(100) + level.Balls(101), 2);
    level.Tap(2);
    EXPECT_EQ(level.Balls(101), 0);
    EXPECT_FALSE(level.IsCloudy());
    auto cleared = level.State();
    level.Tap(3);
    EXPECT_EQ(level.Balls(100), 0);
    level.Undo();
    EXPECT_EQ(level.State(), cleared) << "the cloud had gone before";
}

TEST(Semaphore, CatchesCardsWithScarf) {
    YarnLevel level;
    level.Put(1, "3H").With(R"({"EffectType": "Scarf"})").Put(2, "8H").Start({"2D"});
    level.Tap(1);
    EXPECT_EQ(level.Balls(), 1);
    level.Undo();
    EXPECT_EQ(level.Balls(), 2);
}

// The last card outside of the cloud was a black one. Now card 9 can't be reached, unless new cards come, or a booster can take a joker in
// the cloud.
TEST(DeadEndCheck, FindsDeadEndWhenNoCardCanClearCloud) {
    constexpr auto Board = R"({"ElementType": "CuttingBoard", "Id": 8, "Size": {"x": 400, "y": 400}})";
    constexpr auto Dealer = R"({"ElementType": "MegaDealer", "Id": 8, "NumCards": 1, "Turns": 3, "spawnRects": [[0, 0, 99, 99]]})";
    auto joker = Compose(R"({"ElementType": "Card", "Id": 8, "CardType": "DoubleJoker", "EffectsList": [)", InCloud, "]}");
    for (auto& [also, goesOn] : {std::pair<std::string, bool>{Board, false}, {Dealer, true}, {joker, true}}) {
        SCOPED_TRACE(also);
        YarnLevel level;
        level.Put(also).Put(1, "3S", {300, 0}).Start({"2S"});
        EXPECT_TRUE(DeadEndCheck::CanContinue(*level.engine));
        level.Tap(1);
        EXPECT_EQ(DeadEndCheck::CanContinue(*level.engine), goesOn);
        level.Undo();
        EXPECT_TRUE(DeadEndCheck::CanContinue(*level.engine));
    }
}
