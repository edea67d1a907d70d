#include "../TestLevel.h"
#include "GameMechanics/Data/CardEffectType.h"

#include <gtest/gtest.h>

namespace {
// A sheet of ice with two layers over cards 1 and 2. Card 3 lies beside it.
struct SheetLevel : TestLevel {
    SheetLevel() {
        Put(1, "7H", {-70, 0}).Put(2, "7D", {70, 0}).Put(3, "2D", {300, 0});
        Put(R"({"ElementType": "IceArea", "Id": 100, "LayerCount": 2, "Size": [280, 200]})");
        Start({"6S", "6S", "6S", "6S", "6S"});
    }
    std::string IcedCards() {
        std::string ids;
        for (auto* card : engine->TableController.GetTableCards())
            if (card->HasActiveEffect(CardEffectType::IceAreaCardEffect))
                ids += Compose(' ', card->Id);
        return ids;
    }
    bool HasSheet() { return engine->TableController.GetElement(100).InTable(); }
};
}  // namespace

TEST(IceArea, BreaksForAllOfItsCardsAtOnce) {
    SheetLevel level;
    auto start = level.State();
    EXPECT_FALSE(level.Tap(3)) << "it lies beside the sheet";
    EXPECT_TRUE(level.Tap(1));
    auto cracked = level.State();
    EXPECT_EQ(level.IcedCards(), " 1 2");
    EXPECT_TRUE(level.Tap(2));
    EXPECT_EQ(level.IcedCards(), "");
    EXPECT_FALSE(level.HasSheet());
    level.Undo();
    EXPECT_EQ(level.State(), cracked);
    EXPECT_TRUE(level.HasSheet());
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(IceArea, CoversHappyJokerThatReplacesItsCard) {
    SheetLevel level;
    level.Use(RewardType::TrashCan, 1);
    auto before = level.State();
    level.Use(RewardType::HappyJoker, 2);
    int joker = level.engine->TableController.GetTableCards().back()->Id;
    EXPECT_EQ(level.IcedCards(), Compose(' ', joker));
    EXPECT_TRUE(level.HasSheet());
    level.Tap(joker);
    level.Tap(joker);
    EXPECT_EQ(level.IcedCards(), "");
    for (int i = 0; i < 3; ++i)
        level.Undo();
    EXPECT_EQ(level.State(), before);
}
