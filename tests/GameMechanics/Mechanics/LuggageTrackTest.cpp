#include "../TestLevel.h"

#include "GameMechanics/Mechanics/LuggageTrack/LuggageTrack.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {
// A track of four parts around 100, 50. The parts are as long as the distance between two cards, and the window shows the middle two.
struct TrackLevel : TestLevel {
    explicit TrackLevel(float degrees = 0) : degrees(degrees) {
        Put(Compose(R"({"ElementType": "LuggageTrack", "Id": 100, "position": [100, 50, 0], "rotation": [0, 0, )", degrees,
                    R"(], "Size": [340, 220], "RayCastSize": [640, 220], "RayCastPosition": [100, 50, 0], "MovementParts": 4})"));
    }
    // place: distance from the end of the track.
    TrackLevel& AddToTrack(int id, const char* rank, float place) {
        double angle = static_cast<double>(degrees) * 0.017453292519943;
        auto along = [&](double side) { return static_cast<float>(side) * (place - 320); };
        Put(id, rank, {100 + along(std::cos(angle)), 50 + along(std::sin(angle)), 0});
        return *this;
    }
    LuggageTrack& Track() { return static_cast<LuggageTrack&>(engine->TableController.GetElement(100)); }

    float degrees;
};
}  // namespace

TEST(LuggageTrack, MovesItsCardsInCircleWithEachMove) {
    for (float degrees : {0, 20, -90}) {
        SCOPED_TRACE(degrees);
        TrackLevel level(degrees);
        for (int id = 1; id <= 4; ++id)
            level.AddToTrack(id, "KH", static_cast<float>(id) * 160 - 80);
        level.Start({"2H", "4S", "6S", "8S", "10S", "3S"});
        auto start = level.State();
        std::string seen, ran;
        for (int draw = 0; draw < 5; ++draw) {
            seen += level.Playable() + ' ';
            level.Draw();
            ran += Compose(level.Track().CurrentMovement(), ' ');
        }
        EXPECT_EQ(seen, "23 34 14 12 23 ");
        EXPECT_EQ(ran, "160 320 480 640 160 ");
        level.UndoAll();
        EXPECT_EQ(level.State(), start);
        EXPECT_EQ(level.Track().CurrentMovement(), 0);
    }
}

TEST(LuggageTrack, LeavesTableWithItsLastCard) {
    TrackLevel level;
    level.AddToTrack(1, "5H", 240).AddToTrack(2, "6H", 400).Put(3, "KS", {0, 400}).Start({"2H", "4S"});
    auto start = level.State();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_TRUE(level.Track().InTable());
    EXPECT_TRUE(level.Tap(2));
    EXPECT_FALSE(level.Track().InTable());
    EXPECT_EQ(level.Track().CurrentMovement(), 160);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(LuggageTrack, BlocksBoostersPowerUpsAndCopters) {
    TrackLevel level;
    level.AddToTrack(1, "5H", 80).With(R"({"EffectType": "Freeze"})").Put(2, "KH", {0, 400}).Start({"6H", "2S", "4S"});
    EXPECT_FALSE(level.Tap(1)) << "ice outside of the window";
    for (int draw = 0; draw < 2; ++draw) {
        EXPECT_FALSE(level[1].CanBeUsedByPropeller());
        EXPECT_FALSE(level[1].CanBeUsedByBooster({}));
        EXPECT_FALSE(level[1].CanBeUsedByPowerUp({}));
        EXPECT_FALSE(level[1].CanBeUsedByAirPlane());
        level.Draw();
    }
    EXPECT_TRUE(level.Tap(1));
}

TEST(LuggageTrack, LevelIsWonWhenLastCardIsFanCard) {
    TrackLevel level;
    level.AddToTrack(1, "5H", 240).AddToTrack(2, "KH", 560);
    level.Change(R"({"CardType": "FanCard", "isRigged": false, "BlockedBy": [1]})").Start({"2H", "4S"});
    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won);
}

TEST(LuggageTrack, CarriesCardsThatReplaceItsCards) {
    for (bool isJoker : {true, false}) {
        TrackLevel level;
        level.AddToTrack(1, "KH", 240).AddToTrack(2, "KH", 400);
        level.Change(isJoker ? R"({"CardType": "Joker", "isRigged": false, "JokerFilter": {"FilterType": "Suit"}})"
                             : R"({"CardType": "PairCard", "isRigged": false, "Parameter": 2})");
        for (int pot : {3, 4})
            level.Put(pot, "KS", {500, pot * 100.0f}).Change(R"({"CardType": "PairCard", "PairCardType": "WaterPot", "isRigged": false})");
        level.Start({"2H", "4S", "6S", "8S", "10S"});
        auto start = level.State();
        for (int round = 0; round < 2; ++round) {
            if (isJoker)
                level.Use(RewardType::HappyJoker, 2);
            else
                level.Tap(3);
            auto& next = *level.engine->TableController.AllTableElements().back()->AsCard();
            ASSERT_EQ(next.Replaces, &level[2]);
            for (int draw = 0; draw < 4; ++draw) {
                EXPECT_EQ(level.Track().ShiftOf(next), level.Track().ShiftOf(level[2]));
                EXPECT_EQ(next.CanPlay(), level.Track().IsInsideVisibleTrack(level[2]));
                level.Draw();
            }
            level.UndoAll();
            EXPECT_EQ(level.State(), start);
        }
    }
}

TEST(LuggageTrack, NeedsPartsAndASize) {
    struct Case {
        const char* change;
        const char* fault;
    };
    for (auto [change, fault] : {Case{R"({"MovementParts": 0})", "Luggage track needs to have more movement parts!"},
                                 {R"({"Size": [0, 0]})", "Luggage track needs a size!"},
                                 {R"({"RayCastSize": [0, 220]})", "Luggage track needs a size!"},
                                 {"{}", ""}}) {
        TrackLevel level;
        auto& track = static_cast<LuggageTrackSettings&>(*level.config.LevelSettings.Board.allTableObjects[0]);
        FromJson(Json::Parse(change), track);
        EXPECT_EQ(track.Validate(level.config.LevelSettings), fault);
    }
}
