#include "../TestLevel.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"

#include <gtest/gtest.h>

#include <map>

namespace {
// A level with its own count of boosters.
struct BoosterLevel : TestLevel {
    struct Purse : LevelContext {
        void SpendBooster(RewardType type) override { --owned[type]; }
        void ReturnBooster(RewardType type) override { ++owned[type]; }
        std::map<RewardType, int> owned;
    } purse;

    BoosterLevel& Begin(std::initializer_list<const char*> stock) {
        Start(stock);
        engine.emplace(purse, FreeRandom(7));
        engine->Initialize(config);
        executor.emplace(*engine);
        Draw();
        return *this;
    }
    bool Use(RewardType type, int id) {
        auto& action = Booster::Get(type).CreateAction(*engine, (*this)[id]);
        executor->ExecuteUserAction(action);
        return action.IsApplied();
    }
    std::string CardsOnTable() {
        std::string ids;
        for (auto* card : engine->TableController.GetTableCards())
            ids += Compose(card->Id, ' ');
        return ids;
    }
};
}  // namespace

TEST(Boosters, RemoveCardsThatUndoRestores) {
    for (auto [type, id, left] : {std::tuple{RewardType::TrashCan, 2, "1 3 4 5 "},
                                  {RewardType::Broom, 2, "3 5 "},  // the king of diamonds lies below the nine
                                  {RewardType::Broom, 3, "1 2 4 5 "}}) {
        BoosterLevel level;
        level.Put(1, "2H", {-200, 0}).Put(2, "5D").Put(3, "9S", {200, 0}).Put(4, "KH", {0, 250}).Put(5, "KD", {200, 10}, {3});
        level.Begin({"7C", "8C"});
        auto start = level.State();
        EXPECT_FALSE(level.Use(type, 5)) << "it is covered";
        EXPECT_TRUE(level.purse.owned.empty() && !level.engine->UndoLogicController.HasActions());
        EXPECT_TRUE(level.Use(type, id));
        EXPECT_EQ(level.CardsOnTable(), left);
        EXPECT_EQ(level.purse.owned[type], -1);
        level.Undo();
        EXPECT_EQ(level.State(), start);
        EXPECT_EQ(level.purse.owned[type], 0);
    }
}

TEST(Boosters, SpendFreeBoosterFirst) {
    BoosterLevel level;
    level.Put(1, "2H", {-200, 0}).Put(2, "5S").Put(3, "9S", {200, 0});
    level.config.LevelWallet.BoostersUnlimited = {RewardType::Broom};
    level.Begin({"7C"});
    auto& owned = level.purse.owned[RewardType::Broom] = 1;
    auto start = level.State();
    level.Use(RewardType::Broom, 1);
    EXPECT_EQ(owned, 1);
    level.Use(RewardType::Broom, 2);
    EXPECT_EQ(owned, 0);
    EXPECT_EQ(level.engine->GetEndResult().LevelCurrentState, LevelCurrentState::Won);
    level.Undo();
    EXPECT_EQ(owned, 1);
    EXPECT_NE(level.State(), start);
    level.Undo();
    EXPECT_EQ(owned, 1);
    EXPECT_EQ(level.State(), start);
}

// The joker takes over the card's ice, its drawing order, and its place on a dough that has already shrunk.
TEST(Boosters, HappyJokerTakesOverIceAndPlaceOfCard) {
    BoosterLevel level;
    level.Put(R"({"ElementType": "Dough", "Id": 100, "Size": [400, 600], "Retreats": 3, "RetreatSize": 10})");
    level.Put(1, "2H", {90, 0}).With(R"({"EffectType": "Freeze", "Parameter": 2})").Put(2, "5S", {90, 10}, {1});
    level.Begin({"7C", "8C", "9C", "10C", "JC"});
    level.Draw();
    auto before = level.State();
    ASSERT_TRUE(level.Use(RewardType::HappyJoker, 1));
    auto* joker = level.engine->TableController.GetTableCards().back();
    EXPECT_EQ(joker->CardType(), CardType::DoubleJoker);
    EXPECT_TRUE(joker->HasActiveEffect(CardEffectType::Freeze));
    EXPECT_FALSE(level[2].IsOpen());
    level.Draw();
    EXPECT_EQ(joker->GetPosition().y, 20) << "it moves on with the dough";
    level.Undo();
    level.Undo();
    EXPECT_EQ(level.State(), before);
    level.UndoAll();
}

TEST(Boosters, UndoRemovesHappyJokerThatFanHasBlownAway) {
    BoosterLevel level;
    level.Put(1, "2H").Put(2, "5S", {200, 0}).Change(R"({"CardType": "FanCard", "isRigged": false})");
    level.Begin({"7C", "8C"});
    auto start = level.State();
    ASSERT_TRUE(level.Use(RewardType::HappyJoker, 1));
    EXPECT_EQ(level.CardsOnTable(), "");
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

// The bomb doesn't explode while a copter flies to its card. No copter flies to the joker that replaces this card, so the bomb explodes.
TEST(Boosters, UndoRemovesHappyJokerThatHasExploded) {
    BoosterLevel level;
    level.Put(1, "2H").With(R"({"EffectType": "Bomb", "Parameter": 1})");
    level.Begin({"7C", "8C", "9C"});
    level.engine->OnlyLogic = false;
    auto& copter = level.engine->Make<PropellerAction>(PropellerAction::Order());
    level.executor->ExecuteUserAction(copter);
    level.Draw();
    ASSERT_TRUE(level.Use(RewardType::HappyJoker, 1));
    EXPECT_EQ(level.engine->TableController.GetTableCards().size(), 3u);
    level.Undo();
    EXPECT_EQ(level.CardsOnTable(), "1 ");
}

// A card is marked while a move still brings it to the table. If the mark stayed after the undo, no copter could take the card any more,
// and a bomb on it would never explode.
TEST(Boosters, UndoClearsMarkOfRestoredCard) {
    for (auto& booster : Booster::All()) {
        BoosterLevel level;
        level.Put(1, "2H");
        level.Begin({"7C", "8C"});
        level[1].Marked = true;  // set by the move that brings the card, until the card lies there
        ASSERT_TRUE(level.Use(booster.Type, 1));
        level.Undo();
        EXPECT_FALSE(level[1].Marked);
    }
}

// A move that uses up the last waste card also draws the next one.
TEST(Boosters, DrawNextCardWhenWasteIsEmpty) {
    BoosterLevel level;
    level.Put(1, "2H").Put(2, "5S", {200, 0}).With(R"({"EffectType": "Freeze", "Parameter": 1})");
    level.Begin({"7C", "4S"});
    level.engine->WastePileController.RemoveCardFromWaste(*level.engine->WastePileController.GetTopItem());
    level.Use(RewardType::TrashCan, 1);
    EXPECT_EQ(level.engine->WastePileController.WasterCards.size(), 1u);
}
