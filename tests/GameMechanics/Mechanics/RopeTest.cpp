#include "../TestLevel.h"

#include "GameMechanics/Mechanics/Streak/StreakController.h"

#include <gtest/gtest.h>

namespace {
std::string Rope(int id, int from, int to) {
    return Compose(R"({"ElementType": "Rope", "Id": )", id, R"(, "Points": [{"Id": )", from, R"(}, {"Id": )", to, "}]}");
}

// Three cards tied in a row, the last one under a fourth card, and a card with seals that counts what is played.
struct Row : TestLevel {
    Row() {
        constexpr auto Seals =
            R"({"EffectType": "Tied", "CardFiltersList": {"CardFilters": [{"TargetColor": "Red"}, {"TargetColor": "Red"}]}})";
        config.LevelStreakSettings = {.StreakEnabled = true, .Streaks = {{.cardsNeeded = 9}}};
        Put(1, "7H").Put(2, "KH", {200, 0}).Put(3, "2S", {400, 0}, {4}).Put(4, "9C", {400, 50}).Put(5, "4D", {0, 400}).With(Seals);
        Put(Rope(101, 1, 2)).Put(Rope(102, 2, 3)).Start({"2C", "8D", "8D"});
    }
    size_t Streak() { return engine->Rule<StreakController>().CurrentSnapshot.Colors.size(); }
};
}  // namespace

TEST(Rope, PullsAllCardsOnceAllCanBePlayed) {
    Row level;
    auto start = level.State();
    EXPECT_FALSE(level.Tap(1)) << "a card lies on the third";
    EXPECT_TRUE(level.Tap(4));
    level.Draw();
    auto before = level.State();
    EXPECT_FALSE(level.Tap(2)) << "it doesn't fit itself";
    EXPECT_TRUE(level.Tap(1));
    for (int id : {1, 2, 3})
        EXPECT_TRUE(level.engine->WastePileController.IsInWaste(level[id])) << id;
    EXPECT_EQ(level.Streak(), 3u);
    EXPECT_FALSE(level[5].HasBlockingEffects()) << "two red cards have gone";
    level.Undo();
    EXPECT_EQ(level.State(), before);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(Rope, BoosterTakesAllConnectedCards) {
    for (auto booster : {RewardType::TrashCan, RewardType::Broom}) {
        Row level;
        auto start = level.State();
        level.Use(booster, 1);
        EXPECT_TRUE(level[1].InTable()) << "it is held";
        level.Tap(4);
        auto streak = level.Streak();
        level.Use(booster, 1);
        for (int id : {1, 2, 3}) {
            EXPECT_FALSE(level[id].InTable());
            EXPECT_FALSE(level.engine->WastePileController.IsInWaste(level[id]));
        }
        EXPECT_EQ(level.Streak(), streak);
        level.UndoAll();
        EXPECT_EQ(level.State(), start);
    }
}

TEST(Rope, StaysTiedToHappyJokerThatReplacesCard) {
    Row level;
    auto start = level.State();
    level.Use(RewardType::HappyJoker, 2);
    EXPECT_EQ(level.State().find("rope 1 2"), std::string::npos);
    level.Tap(4);
    level.Draw();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(level.engine->TableController.GetTableCards().size(), 1u) << "only the tied card is left";
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(Rope, ReportsInvalidSettings) {
    struct Case {
        int to;
        const char *effect, *fault;
    };
    for (auto [to, effect, fault] :
         {Case{2, "Bomb", ""}, Case{7, "Bomb", "Rope is tied to a card that does not exist!"},
          Case{3, "Bomb", "Rope points are behind cards, it is a visual glitch, reorder rope"},
          Case{2, "Scarf", "Rope can not be tied to a card with a scarf, it would lock all cards of the rope"}}) {
        TestLevel level;
        level.Put(1, "7H").With(Compose(R"({"EffectType": ")", effect, "\"}")).Put(2, "8H").Put(Rope(101, 1, to)).Put(3, "9H");
        auto& settings = level.config.LevelSettings;
        auto validate = [&] { return settings.Board.allTableObjects[2]->Validate(settings); };
        EXPECT_EQ(validate(), fault);
        auto& card = static_cast<CardSettingsInfo&>(*settings.Board.allTableObjects[0]);
        card.RandomCardOptions = {card};
        card.EffectsList.clear();
        EXPECT_EQ(validate(), fault) << "on a random card";
        if (!fault[0])
            for (auto type : {CardType::CardCollector, CardType::PairCard}) {
                card.RandomCardOptions[0].CardType = type;
                EXPECT_NE(validate(), "") << "it takes a card that the rope pulls";
            }
    }
}
