#include "../TestLevel.h"

#include "GameMechanics/Mechanics/CardsMastery/CardsMasteryLevelController.h"

#include <gtest/gtest.h>

TEST(CardsMastery, CountsPlayedCardsOfItsColour) {
    for (auto type : {PointCountType::RankCount, PointCountType::CardCount}) {
        TestLevel level;
        level.config.LevelLiveEvents.CardMastery = {true, CardColor::Red, type};
        level.Put(1, "QH").Put(2, "KS").Put(3, "QD").With(R"({"EffectType": "Freeze", "Parameter": 1})").Put(4, "5H").Start({"KC", "JS"});
        auto& mastery = level.engine->Rule<CardsMasteryLevelController>();
        auto start = level.State();
        int queen = type == PointCountType::CardCount ? 1 : 12;

        EXPECT_FALSE(level.Tap(4)) << "doesn't fit";
        EXPECT_EQ(mastery.TotalClaimedPoints, 0);
        EXPECT_TRUE(level.Tap(1));
        EXPECT_EQ(mastery.LastClaimedPoints, queen);
        EXPECT_EQ(mastery.BaseCard, &level[1]);
        EXPECT_TRUE(level.Tap(2)) << "black";
        EXPECT_EQ(mastery.LastClaimedPoints, 0);
        EXPECT_TRUE(level.Tap(3)) << "only breaks the ice";
        EXPECT_EQ(mastery.TotalClaimedPoints, queen);
        level.UndoAll();
        EXPECT_EQ(mastery.TotalClaimedPoints, 0);
        EXPECT_EQ(level.State(), start);
    }
}
