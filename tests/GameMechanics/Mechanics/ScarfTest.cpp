#include "../TestLevel.h"

#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/Streak/StreakController.h"

#include <gtest/gtest.h>

static constexpr auto Scarf = R"({"EffectType": "Scarf"})";

TEST(Scarf, IsPlayedByColour) {
    struct Case {
        const char *card, *waste;
        bool plays;
    };
    for (auto [card, waste, plays] : {Case{"7H", "2D", true}, Case{"7H", "8S", false}, Case{"7S", "KC", true}, Case{"7S", "7H", false}}) {
        TestLevel level;
        level.Put(1, card).With(Scarf).Put(2, "4D", {300, 0}).With(R"({"EffectType": "Bomb", "Parameter": 3})").Start({"3H", waste});
        auto start = level.State();
        EXPECT_EQ(level.Tap(1), plays) << card << " on " << waste;
        EXPECT_EQ(level[1].InTable(), !plays);
        EXPECT_EQ(level.engine->UndoLogicController.HasActions(), plays) << "a refused tap is no move";
        EXPECT_EQ(level[2].Describe().find("count 2") != std::string::npos, plays) << "a bomb counts the play once";
        level.UndoAll();
        EXPECT_EQ(level.State(), start);
    }
}

TEST(Scarf, FitsWildcardAfterIceIsRemoved) {
    TestLevel level;
    level.Put(1, "7H").With(Scarf).With(R"({"EffectType": "Freeze"})").Put(2, "8S", {300, 0}).Change(R"({"CardType": "Wildcard"})");
    level.Start({"3H", "3H", "6C"});
    EXPECT_TRUE(level.Tap(1)) << "the ice goes first";
    EXPECT_TRUE(level[1].InTable());
    EXPECT_FALSE(level[1].CanBeUsedByBooster(RewardType::HappyJoker)) << "the joker would have to show the card's rank";
    EXPECT_TRUE(level[1].CanBeUsedByBooster(RewardType::Broom));
    EXPECT_TRUE(level.Tap(2));
    EXPECT_TRUE(level.Tap(1));
    EXPECT_FALSE(level[1].InTable());
}

TEST(Scarf, DoesNotPreventCardDealer) {
    TestLevel level;
    level.Put(1, "5H").With(Scarf).With(R"({"EffectType": "CardDealer"})");
    level.Change(
        R"({"CardDealerOptions": {"cards": [{"ElementType": "Card"}, {"ElementType": "Card"}], "spawnRects": [[0, 0, 100, 100]]}})");
    level.Start({"KD"});
    auto start = level.State();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(level.engine->TableController.GetTableCards().size(), 2u);
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

TEST(Scarf, IsInvalidOnCardsWithoutConstantRank) {
    struct Case {
        const char *card, *other, *fault;
    };
    constexpr auto NoRank = "Scarf Effect can only be placed on cards with Rank!",
                   Changes = "Scarf can not be on card with effects that changes rank";
    for (auto [card, other, fault] : {Case{"{}", "Bomb", ""}, Case{R"({"CardType": "DoubleCard"})", "Bomb", ""},
                                      Case{R"({"CardType": "SuitlessCard"})", "Bomb", NoRank}, Case{"{}", "PaintRoller", Changes},
                                      Case{"{}", "MagicPackedBox", Changes}}) {
        TestLevel level;
        level.Put(1, "7S").Change(card).With(Scarf).With(Compose(R"({"EffectType": ")", other, "\"}"));
        EXPECT_EQ(level.last->EffectsList[0].Validation(level.config.LevelSettings, *level.last), fault) << card << other;
    }
}

TEST(Scarf, CountsOnceForAStreakAndBreaksOneSeal) {
    constexpr auto Seals =
        R"({"EffectType": "Tied", "CardFiltersList": {"CardFilters": [{"TargetColor": "Red"}, {"TargetColor": "Red"}]}})";
    TestLevel level;
    level.config.LevelStreakSettings = {.StreakEnabled = true, .Streaks = {{.cardsNeeded = 5}}};
    level.Put(1, "7H").With(Scarf).Put(2, "4D", {300, 0}).With(Seals).Put(3, "2D", {0, 300}).With(Scarf).Start({"KD"});
    auto start = level.State();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(level.engine->Rule<StreakController>().CurrentSnapshot.Colors.size(), 1u);
    EXPECT_TRUE(level[2].HasBlockingEffects());
    EXPECT_TRUE(level.Tap(3));
    EXPECT_FALSE(level[2].HasBlockingEffects());
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}
