#include "../TestLevel.h"

#include "GameMechanics/Mechanics/Goals/LevelGoalsController.h"

#include <gtest/gtest.h>

namespace {
// Returns the goals as text, for example "Card 3, Freeze 1".
std::string GoalsOf(TestLevel& level) {
    auto& goals = level.engine->Rule<LevelGoalsController>();
    goals.Sync();
    std::string text;
    for (auto& goal : goals.Goals)
        text += Compose(text.empty() ? "" : ", ", NameOf(goal.Kind->GoalsType), ' ', goal.Amount);
    return text;
}
}  // namespace

TEST(Goals, CountRemainingAndClearedItems) {
    TestLevel level;
    level.Put(1, "2H").With(R"({"EffectType": "Freeze"})");
    level.Put(2, "KS", {200, 0}).Change(R"({"CardType": "DoubleJoker"})");
    level.Put(3, "KS", {400, 0}).Change(R"({"CardType": "PairCard", "PairCardType": "WaterPot"})");
    level.Start({"5H", "AH"});
    auto& goals = level.engine->Rule<LevelGoalsController>();
    EXPECT_TRUE(goals.Goals.empty()) << "only a level on the screen has goals";
    goals.Initialize();
    EXPECT_EQ(GoalsOf(level), "Card 2, Freeze 1, Cactus 1");

    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(GoalsOf(level), "Card 2, Freeze 0, Cactus 1");
    EXPECT_EQ(goals.Goals[1].Completed(), 1);
    EXPECT_TRUE(level.Tap(2));
    EXPECT_EQ(GoalsOf(level), "Card 1, Freeze 0, Cactus 1");
    level.UndoAll();
    EXPECT_EQ(GoalsOf(level), "Card 2, Freeze 1, Cactus 1");
}

TEST(Goals, TakeFirstCountAboveZeroAsStartExceptForEffects) {
    TestLevel level;
    level.Put(1, "2H").Start({"AH"});
    for (auto [type, started] : {std::pair{LevelGoalsType::Freeze, 0}, {LevelGoalsType::Card, 1}}) {
        BaseLevelGoal goal(LevelGoalKind::Of(type));
        level[1].SetInTable(false);
        goal.Sync(*level.engine);
        level[1].SetInTable(true);
        goal.Sync(*level.engine);
        level[1].SetInTable(false);
        goal.Sync(*level.engine);
        EXPECT_EQ(goal.Completed(), started) << NameOf(type);
    }
}

TEST(Goals, CountCoinsInBonusLevel) {
    TestLevel level;
    level.Put(1, "2H").Put(2, "3S", {200, 0});
    level.config.LevelJourneySettings.UserDifficulty = LevelDifficulty::Bonus;
    level.Start({"AH"});
    level.engine->Rule<LevelGoalsController>().Initialize();
    level.Tap(1);
    level.Tap(2);
    EXPECT_EQ(GoalsOf(level), "Bonus 10");
    level.Undo();
    EXPECT_EQ(GoalsOf(level), "Bonus 5");
}

TEST(Goals, AreFourAtMost) {
    TestLevel level;
    for (auto* effect : {"Freeze", "Box", "Jelly"})
        level.Put(1, "2H").With(Compose(R"({"EffectType": ")", effect, R"("})"));
    EXPECT_EQ(LevelGoalKind::FindFault(level.config.LevelSettings), "");
    level.With(R"({"EffectType": "Generator", "GeneratorSettings": {"EffectType": "Jelly"}})");
    EXPECT_EQ(LevelGoalKind::FindFault(level.config.LevelSettings),
              "Level has too many goals(5)\nCard, Freeze, BoxEffect, Jelly, JellyMaker");
}

TEST(Goals, IncludeEffectsThatElementsAddLater) {
    TestLevel level;
    level.Put(R"({"ElementType": "Factory", "Id": 100, "ProductSettings": {"EffectType": "Freeze"}})");
    level.Put(R"({"ElementType": "Bush", "Id": 101, "Size": [300, 300]})").Put(1, "7H").Put(2, "2D", {300, 0});
    level.Start({"6S"});
    level.engine->Rule<LevelGoalsController>().Initialize();
    EXPECT_EQ(GoalsOf(level), "Card 2, Freeze 0, Ivy 0");
    level.Tap(1);
    EXPECT_EQ(GoalsOf(level), "Card 1, Freeze 0, Ivy 1");
}
