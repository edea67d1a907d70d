#include "../TestLevel.h"

#include "GameMechanics/Mechanics/DirectionalScroll/DirectionalScroll.h"

#include <gtest/gtest.h>

namespace {
// A belt that runs down to the lower edge of the table.
struct BeltLevel : TestLevel {
    BeltLevel() { Put(R"({"ElementType": "DirectionalScroll", "Id": 100, "RayCastSize": [200, 3000], "BottomPosition": [0, -300, 0]})"); }
    BeltLevel& PutAt(int id, const char* rank, float distance) {
        Put(id, rank, {0, distance - 300});
        return *this;
    }

    DirectionalScroll& Belt() { return static_cast<DirectionalScroll&>(engine->TableController.GetElement(100)); }
};
}  // namespace

TEST(DirectionalScroll, MovesNextCardForwardWhenFirstIsPlayed) {
    BeltLevel level;
    level.PutAt(1, "7H", 100).PutAt(2, "8H", 250).PutAt(3, "9H", 400).PutAt(4, "10H", 844).PutAt(5, "10H", 845);
    level.Put(6, "9S", {300, 0}).Start({"6S"});
    auto start = level.State();
    EXPECT_EQ(level.Playable(), "12346");
    EXPECT_FALSE(level[5].CanBeUsedByPropeller());
    EXPECT_TRUE(level[5].CanBeUsedByBooster({}));
    EXPECT_FALSE(level.Tap(5)) << "beyond the table";

    level.Tap(1);
    EXPECT_EQ(level.Belt().CurrentDistance(), Vector3(0, 150));
    EXPECT_EQ(level.Playable(), "23456");
    level.Tap(2);
    level.Tap(6);
    EXPECT_EQ(level.Belt().CurrentNormalDistance(), 300) << "a card beside the belt";
    level.Tap(4);
    EXPECT_EQ(level.Belt().CurrentNormalDistance(), 300) << "not the nearest one";
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
    EXPECT_EQ(level.Playable(), "12346");
}

TEST(DirectionalScroll, LeavesTableWithItsLastCard) {
    BeltLevel level;
    level.PutAt(1, "7H", 100).PutAt(2, "8H", 250);
    level.Put(R"({"ElementType": "Rope", "Id": 101, "Points": [{"Id": 1}, {"Id": 2}]})").Start({"6S"});
    level.Tap(1);
    EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won);
    level.Undo();
    EXPECT_TRUE(level.Belt().InTable());
}

TEST(DirectionalScroll, MovesWhenSelfActingCardLeaves) {
    BeltLevel level;
    level.PutAt(1, "7H", 100).Change(R"({"CardType": "FanCard"})");
    level.last->BlockedBy = {3};
    level.PutAt(2, "8H", 1000).Put(3, "7H", {300, 0}).Start({"6S"});
    EXPECT_EQ(level.Playable(), "3");
    level.Tap(3);
    EXPECT_EQ(level.Belt().CurrentNormalDistance(), 900) << "no further move can bring the next card";
    EXPECT_TRUE(level.Tap(2));
}

TEST(DirectionalScroll, CardsBeyondTableKeepTheirIce) {
    BeltLevel level;
    level.PutAt(1, "7H", 100).PutAt(2, "7H", 1000).With(R"({"EffectType": "Freeze"})").Start({"5H", "6S"});
    EXPECT_FALSE(level.Tap(2));
    level.Tap(1);
    level.Draw();
    EXPECT_FALSE(level.Tap(2));
    level.Undo();
    level.Undo();
    EXPECT_EQ(level.Playable(), "1");
}

TEST(DirectionalScroll, AcceptsCardsOutsideTableOnlyInItsArea) {
    struct Case {
        Vector3 place;
        bool isCarried;
    };
    for (auto [place, isCarried] : {Case{{-1200, -100}, true}, {{-1200, 100}, false}, {{0, 1200}, false}}) {
        TestLevel level;
        level.Put(R"({"ElementType": "DirectionalScroll", "Id": 100, "RayCastSize": [200, 3000], "RayCastPosition": [-500, -100],
                      "RayCastRotation": [0, 0, 90], "BottomPosition": [500, -100, 0]})");
        level.Put(1, "7H", {400, -100}).Put(2, "8H", place);
        auto& cards = level.config.LevelSettings;
        EXPECT_EQ(cards.Board.allTableObjects.back()->Validate(cards), isCarried ? "" : "Card is not part of directional scroll!");
        if (!isCarried)
            continue;
        level.Start({"6S"});
        EXPECT_FALSE(level.Tap(2));
        level.Tap(1);
        EXPECT_TRUE(level.Tap(2));
    }
}
