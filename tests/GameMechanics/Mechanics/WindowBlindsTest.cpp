#include "../TestLevel.h"

#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"

#include <gtest/gtest.h>

namespace {
// Blinds in front of card 1, which has ice. They begin closed for two moves, then stay open for three.
struct BlindsLevel : TestLevel {
    BlindsLevel() {
        Put(1, "7H", {-100, 0}).With(R"({"EffectType": "Freeze"})").Put(2, "6D", {100, 0}, {100});
        Put(R"({"ElementType": "WindowBlinds", "Id": 100, "Size": [133, 197], "BlockingCards": [1],
                "CycleSettings": {"OpenDuration": 3, "CloseDuration": 2}})");
        Start({"6S", "6S", "6S", "5S", "8S"});
    }
    void BuyWildcard() { executor->ExecuteUserAction(engine->Make<BuyWildcardAction>(WildcardBuyType::Buy, 0)); }
    bool HasBlinds() { return engine->TableController.GetElement(100).InTable(); }
};
}  // namespace

TEST(WindowBlinds, BlockCardAndItsIceWhileClosed) {
    BlindsLevel level;
    auto start = level.State();
    EXPECT_FALSE(level.Tap(1));
    EXPECT_FALSE(level[1].CanBeUsedByPropeller());
    level.Draw();
    EXPECT_TRUE(level.Tap(2)) << "it lies beside them";
    EXPECT_TRUE(level.Tap(1)) << "they have opened, and the ice breaks";
    level.Draw();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_FALSE(level.HasBlinds()) << "nothing is left behind them";
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(WindowBlinds, OpenForAWildcardThatIsBought) {
    BlindsLevel level;
    level.Draw();
    auto closed = level.State();
    level.BuyWildcard();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_FALSE(level[1].CanPlay()) << "the count has gone on";
    level.Undo();
    level.Undo();
    EXPECT_EQ(level.State(), closed);
    level.Draw();
    EXPECT_TRUE(level[1].CanPlay());
    level.BuyWildcard();
    level.Undo();
    EXPECT_TRUE(level[1].CanPlay()) << "they were open before";
}

// A joker that replaces the card lies behind the blinds, too, whether they are open or not.
TEST(WindowBlinds, HideHappyJokerThatReplacesCard) {
    for (int moves : {0, 2}) {
        BlindsLevel level;
        for (int i = 0; i < moves; ++i)
            level.Draw();
        auto before = level.State();
        level.Use(RewardType::HappyJoker, 1);
        auto& joker = *level.engine->TableController.GetTableCards().back();
        EXPECT_EQ(joker.CardType(), CardType::DoubleJoker);
        EXPECT_TRUE(level.HasBlinds());
        EXPECT_EQ(joker.IsHidden(), moves == 0);
        level.Undo();
        EXPECT_EQ(level.State(), before);
        EXPECT_EQ(level[1].IsHidden(), moves == 0);
    }
}
