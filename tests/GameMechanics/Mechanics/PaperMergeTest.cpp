#include "../TestLevel.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Data/CardEffectType.h"

#include <gtest/gtest.h>

namespace {
constexpr auto Half = R"({"EffectType": "PaperMerge", "BoxEffectSettings": {"OpenDuration": 2, "CloseDuration": 2, "StartOpen": true}})";
constexpr auto IceGenerator =
    R"({"EffectType": "Generator", "GeneratorSettings": {"EffectType": "Freeze", "BlockerLayer": 1, "Counter": 5}})";

bool IsHalf(Card& card) { return card.HasActiveEffect(CardEffectType::PaperMerge); }
}  // namespace

TEST(PaperMerge, TwoHalvesBecomeBox) {
    TestLevel level;
    level.Put(1, "8S").With(Half).Put(2, "3H", {200, 0}, {3}).With(Half).Put(3, "4H", {210, 0}).Put(4, "7H", {400, 0}).With(Half);
    level.Put(5, "KS", {600, 0}).With(Half).Put(6, "KS", {800, 0}).With(IceGenerator).Start({"9C", "9C", "9C", "9C"});
    auto start = level.State();
    EXPECT_TRUE(level.Tap(4));
    EXPECT_FALSE(IsHalf(level[4]) || IsHalf(level[1])) << "the first open one in the level's order is the other half";
    EXPECT_TRUE(IsHalf(level[2]) && IsHalf(level[5]));
    EXPECT_EQ(level[4].GetEffect(CardEffectType::Box)->Describe(), "open for 2") << "it doesn't count the move that made it";
    EXPECT_EQ(level[6].GetEffect(CardEffectType::Generator)->Describe(), "moves 4") << "but others do";
    EXPECT_TRUE(level.Tap(1)) << "its card is free";
    EXPECT_EQ(level[4].GetEffect(CardEffectType::Box)->Describe(), "open for 1");
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

// Tapping a half isn't a move while no other half lies open, so no element is notified.
TEST(PaperMerge, TapDoesNothingWithoutSecondOpenHalf) {
    TestLevel level;
    level.Put(1, "8S").With(Half).Put(2, "3H", {200, 0}, {3}).With(Half).Put(3, "10H", {210, 0});
    level.Put(4, "KS", {400, 0}).With(IceGenerator).Start({"9C", "9C"});
    auto start = level.State();
    EXPECT_FALSE(level.Tap(1));
    EXPECT_EQ(level.State(), start);
    EXPECT_FALSE(level.engine->UndoLogicController.HasActions());
    EXPECT_EQ(level.engine->GetMissedCards(), List<int32_t>{3}) << "a half fits no card of the waste";
    EXPECT_TRUE(level.Tap(3));
    EXPECT_TRUE(level.Tap(1));
}

// If the last half stayed on its card, the card could never be played.
TEST(PaperMerge, HalfDisappearsWhenNoOtherHalfIsLeft) {
    TestLevel level;
    level.Put(1, "8S").With(Half).Put(2, "3H", {200, 0}).With(Half).Start({"9C", "9C"});
    auto start = level.State();
    level.Use(RewardType::TrashCan, 2);
    EXPECT_FALSE(IsHalf(level[1]));
    EXPECT_TRUE(level[1].CanBeUsedByPropeller());
    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(level.engine->WastePileController.GetTopItem(), &level[1]);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
    EXPECT_TRUE(IsHalf(level[1]) && IsHalf(level[2]));
}

TEST(PaperMerge, ReportsInvalidSettings) {
    struct Case {
        const char *effects[2], *fault;
    };
    constexpr auto Crate = R"({"EffectType": "Box", "BoxEffectSettings": {"StartOpen": true}})";
    constexpr auto Endless = R"({"EffectType": "PaperMerge", "BoxEffectSettings": {"CloseDuration": 0}})";
    constexpr auto Plain = R"({"EffectType": "PaperMerge"})";
    for (auto [effects, fault] :
         {Case{{Half, Half}, ""}, Case{{Half, IceGenerator}, "There is uneven number of paper merge effects!"},
          Case{{Endless, Half}, "Close duration for box is 0"}, Case{{Plain, Half}, "Paper merge has no BoxEffectSettings"}}) {
        TestLevel level;
        level.Put(2, "7S").With(effects[1]).Put(1, "7S").With(effects[0]);
        EXPECT_EQ(level.last->Validate(level.config.LevelSettings), fault);
        level.With(Crate);
        EXPECT_EQ(level.last->Validate(level.config.LevelSettings), "You can not have also Box");
    }
}
