/*
 * Builds small boards on which a few cards carry runways, then checks where the planes stand after
 * draws, taps and a joker booster. AirplaneLevel collects the plane settings in the level config,
 * so cards and planes are set up first and Start comes after them. From then on the tests find a
 * plane by asking the cards on the table for their Airplane effect. Several tests also save
 * State() right after Start and compare it once the moves are undone, so a plane's place has to be
 * restored along with the cards.
 */
#include "../TestLevel.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Airplane/AirplaneCardEffect.h"
#include "GameMechanics/Mechanics/Airplane/RunwayCardEffect.h"

#include <gtest/gtest.h>

namespace {
constexpr auto RedRunway = R"({"EffectType": "Runway", "AirplaneColorsList": {"AirplaneColors": ["Red"]}})";

// The constructor puts the Airplane level effect at index 0, and AddPlane relies on that index. A
// level effect inserted before it would receive the planes instead.
struct AirplaneLevel : TestLevel {
    AirplaneLevel() { config.LevelSettings.Board.LevelEffects.push_back({LevelEffectType::Airplane, {}}); }

    AirplaneLevel& AddPlane(AirplaneColor color, int wait) {
        config.LevelSettings.Board.LevelEffects[0].AirplaneSettingsList.push_back({wait, color});
        return *this;
    }
    AirplaneCardEffect* On(int id) { return static_cast<AirplaneCardEffect*>((*this)[id].GetEffect(CardEffectType::Airplane)); }
    // Gives the first match in table order, so with several planes it reports just one of them. 0
    // means no plane on the table, which is why card ids here start at 1.
    int FindCardWithPlane() {
        for (auto* card : engine->TableController.GetTableCards())
            if (On(card->Id))
                return card->Id;
        return 0;
    }
};
}  // namespace

TEST(Airplane, WaitsAndHopsToAnotherRunway) {
    AirplaneLevel level;
    for (int id : {1, 2, 3})
        level.Put(id, "7H", {static_cast<float>(id) * 150, 0}).With(RedRunway);
    level.AddPlane(AirplaneColor::Red, 3).Start({"3H", "6C", "6C", "6C", "6C", "6C", "6C", "6C", "6C"});
    auto start = level.State();
    std::vector<int> way;
    // The place is noted before each draw, so a wait of 3 gives three equal entries: way[0] to
    // way[2] on one runway, way[3] to way[5] on the next, and way[6] after the second hop.
    for (int move = 0; move < 7; ++move) {
        int at = level.FindCardWithPlane();
        EXPECT_FALSE(level.Tap(at)) << "it blocks its card";
        EXPECT_FALSE(level[at].CanBeUsedByPropeller());
        way.push_back(at);
        level.Draw();
    }
    EXPECT_EQ(way[0], way[2]);
    EXPECT_NE(way[2], way[3]);
    EXPECT_EQ(way[3], way[5]);
    EXPECT_NE(way[5], way[6]);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
    for (int at : way) {
        EXPECT_EQ(level.FindCardWithPlane(), at) << "the same moves, the same way";
        level.Draw();
    }
}

TEST(Airplane, LeavesWhenNoOtherRunwayIsLeft) {
    AirplaneLevel level;
    level.Put(1, "7H", {-100, 0}).With(RedRunway).Put(2, "7H", {100, 0}).With(RedRunway);
    level.AddPlane(AirplaneColor::Red, 3).Start({"3H", "6C"});
    auto start = level.State();
    // The plane may start on either card. With ids 1 and 2, 3 - at is the other one: 3 - 1 = 2 and
    // 3 - 2 = 1.
    int at = level.FindCardWithPlane(), free = 3 - at;
    auto& runway = *RunwayCardEffect::Find(level[at]);
    EXPECT_EQ(runway.GoalCount(), 1);
    // Taking this card removes the only other runway, so the plane leaves in this very move,
    // though its wait is 3 and nothing was drawn.
    EXPECT_TRUE(level.Tap(free));
    EXPECT_EQ(level.FindCardWithPlane(), 0);
    EXPECT_EQ(runway.GoalCount(), 0);
    EXPECT_TRUE(runway.IsDeactivated);
    EXPECT_TRUE(level[at].CanPlay());
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
    EXPECT_EQ(level.FindCardWithPlane(), at);
}

// Both planes want to fly on at the same time.
TEST(Airplane, NewestPlaneTakesLastFreeRunway) {
    AirplaneLevel level;
    for (int id : {1, 2, 3, 4})
        level.Put(id, "7H", {static_cast<float>(id) * 150, 0});
    // These are indexes, not card ids: 0 to 2 are cards 1 to 3. Card 4 stays without a runway, and
    // no plane may land there.
    for (int id : {0, 1, 2})
        static_cast<CardSettingsInfo&>(*level.config.LevelSettings.Board.allTableObjects[static_cast<size_t>(id)]).EffectsList = {
            FromJson<CardEffectSettings>(RedRunway)};
    level.AddPlane(AirplaneColor::Red, 1).AddPlane(AirplaneColor::Red, 1).Start({"3H", "6C", "6C"});
    auto planesOn = [&] {
        std::vector<int> ids;
        for (int id : {1, 2, 3})
            ids.push_back(level.On(id) ? level.On(id)->AirplaneId : 0);
        return ids;
    };
    auto before = planesOn();
    level.Draw();
    auto after = planesOn();
    // If before is {1, 0, 2}, free is 1, so plane 2 must now be on card 2.
    int free = static_cast<int>(std::find(before.begin(), before.end(), 0) - before.begin());
    EXPECT_EQ(after[static_cast<size_t>(free)], 2) << "the newest one flies first";
    EXPECT_EQ(std::count(after.begin(), after.end(), 0), 1);
    EXPECT_FALSE(level.On(4));
}

// With as many runways as planes, no plane could ever fly on, so they leave. A plane that is still in the air stays there.
TEST(Airplane, LeavesWhenThereAreAsManyPlanesAsRunways) {
    AirplaneLevel level;
    level.Put(1, "7H", {-100, 0}).With(RedRunway).Put(2, "7H", {100, 0});
    // Counts as a second runway, but the red planes can't land on it, so card 1 is the only place
    // where one can appear.
    level.With(R"({"EffectType": "Runway", "AirplaneColorsList": {"AirplaneColors": ["Green"]}})");
    level.Put(3, "5H", {0, 200});
    level.AddPlane(AirplaneColor::Red, 3).AddPlane(AirplaneColor::Red, 3).Start({"3H", "6C", "6C"});
    auto start = level.State();
    EXPECT_EQ(level.FindCardWithPlane(), 1);
    level.Draw();
    EXPECT_EQ(level.FindCardWithPlane(), 0);
    level.Draw();
    EXPECT_EQ(level.FindCardWithPlane(), 1) << "now there are more runways than planes, and the other one comes down";
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(Airplane, LeavesWhenThereAreMorePlanesThanRunways) {
    AirplaneLevel level;
    level.Put(1, "7H", {-100, 0}).With(RedRunway).Put(2, "7H", {100, 0}).With(RedRunway);
    level.AddPlane(AirplaneColor::Red, 3).AddPlane(AirplaneColor::Red, 3).AddPlane(AirplaneColor::Red, 3).Start({"3H", "6C", "6C"});
    EXPECT_EQ(level.Playable(), "");
    level.Draw();
    EXPECT_NE(level.Playable(), "");
}

// A joker replaces the card, and the plane on it flies on or leaves the level in the same move.
TEST(Airplane, ReturnsToItsCardAfterUndoOfHappyJoker) {
    for (bool hasRoom : {false, true}) {
        AirplaneLevel level;
        // The plane is part of the card here, not added with AddPlane, so it surely starts on card
        // 1.
        level.Put(1, "7H", {-100, 0}).With(RedRunway).With(R"({"EffectType": "Airplane", "AirplaneSettings": {"WaitCounter": 1}})");
        level.Change(R"({"CardType": "Joker", "isRigged": false, "JokerFilter": {"FilterType": "Suit", "TargetSuit": "Hearts"}})");
        level.Put(2, "7H", {100, 0});
        // With changes the card that was put last, so this has to follow Put(2).
        if (hasRoom)
            level.With(RedRunway);
        level.Start({"3H", "6C"});
        auto start = level.State();
        level.Use(RewardType::HappyJoker, 1);
        EXPECT_FALSE(level[1].InTable());
        EXPECT_EQ(level.FindCardWithPlane(), hasRoom ? 2 : 0);
        level.Undo();
        EXPECT_EQ(level.State(), start);
        EXPECT_EQ(level.FindCardWithPlane(), 1);
    }
}
