#include "../TestLevel.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"

#include <gtest/gtest.h>

namespace {
// Three open cards, and 5C on the waste.
struct CopterLevel : TestLevel {
    explicit CopterLevel(const char* second = "9D", const char* record = "{}") {
        context.PropellerHelper = {{{CardEffectType::Freeze, 10}}, {{CardType::Joker, -20}, {CardType::StrictlyColor, 5}}};
        Put(1, "2H", {-200, 0}).Put(2, second).Change(record).Put(3, "JS", {200, 0}).Start({"8C", "8H", "5C"});
    }
    PropellerAction& Send(PropellerAction::Order order = {}) {
        auto& copter = engine->Make<PropellerAction>(order);
        executor->ExecuteUserAction(copter);
        return copter;
    }
};
}  // namespace

TEST(Propeller, ChoosesCardWithHighestWeight) {
    struct Case {
        const char* what;
        const char* second;
        const char* record;
        int32_t chosen;
    };
    for (auto& [what, second, record, chosen] : {
             Case{"the newest of equals", "9D", "{}", 3},
             Case{"frozen", "9D", R"({"EffectsList": [{"EffectType": "Freeze", "Parameter": 1}]})", 2},
             Case{"frozen, but it can be played next", "6D", R"({"EffectsList": [{"EffectType": "Freeze", "Parameter": 1}]})", 3},
             Case{"fits only its colour", "9D", R"({"CardType": "StrictlyColor"})", 2},
             Case{"a joker", "9D", R"({"CardType": "Joker", "JokerFilter": {"FilterType": "Color", "TargetColor": "Red"}})", 3},
         }) {
        CopterLevel level(second, record);
        auto& copter = level.Send();
        ASSERT_TRUE(copter.Target()) << what;
        EXPECT_EQ(copter.Target()->Id, chosen) << what;
        EXPECT_FALSE(level[chosen].InTable()) << what;
    }
}

// On the screen, a copter takes some time to arrive.
TEST(Propeller, NeverChoosesTargetOfOtherCopter) {
    CopterLevel level;
    level.engine->OnlyLogic = false;
    auto& first = level.Send();
    auto& second = level.Send();
    auto& third = level.Send();
    auto& fourth = level.Send();
    EXPECT_EQ(first.Target()->Id, 3);
    EXPECT_EQ(second.Target()->Id, 2);
    EXPECT_EQ(third.Target()->Id, 1);
    EXPECT_FALSE(fourth.Target()) << "the other copters have chosen all cards";
    EXPECT_FALSE(fourth.HasUndo());

    level.engine->RemoveElementFromTable(level[3]);
    EXPECT_FALSE(first.CanTakeTarget());
    first.ChooseAgain(*level.engine);
    EXPECT_FALSE(first.Target()) << "the remaining cards are targets of the other copters";
    level.executor->ExecuteUserAction(second.CreatePickUpAction(*level.engine));
    EXPECT_FALSE(level[2].InTable());
    EXPECT_TRUE(level[1].InTable());
}

// While the copter flies, the player makes another move. Undoing this move also brings back the copter's card. Then the copter flies again.
TEST(Propeller, FliesAgainWhenNewerMoveIsUndone) {
    TestLevel level;
    level.context.PropellerHelper = {{{CardEffectType::Tied, -20}}, {}};
    level.Put(1, "KS", {-200, 0});
    level.With(R"({"EffectType": "Tied", "CardFiltersList": {"CardFilters": [{"TargetColor": "Red"}, {"TargetColor": "Red"}]}})");
    level.Put(2, "6D").Put(3, "9H", {200, 0}).Put(4, "2H", {}, {2}).Change(R"({"CardType": "PropellerCard"})").Start({"8C", "8H", "5C"});
    level.engine->OnlyLogic = false;
    auto start = level.State();
    auto findCopter = [&] {
        PropellerAction* last = nullptr;
        for (auto* action : level.played->AutoCompleteActions)
            if (auto* copter = dynamic_cast<PropellerAction*>(action))
                last = copter;
        return last;
    };
    auto arrive = [&] {
        auto& copter = *findCopter();
        ASSERT_EQ(copter.Target(), &level[3]);
        auto& play = copter.CreatePickUpAction(*level.engine);
        copter.AddAutoCompleteAction(play);
        level.executor->ExecuteUserAction(play);
    };
    EXPECT_TRUE(level.Tap(2));
    auto flying = level.State();
    level.Draw();
    arrive();
    auto carried = level.State();
    level.Draw();
    level.Undo();
    EXPECT_EQ(level.State(), carried) << "undoing a later draw must not bring the copter's card back";
    level.Undo();
    EXPECT_EQ(level.State(), flying);
    arrive();
    EXPECT_FALSE(level[3].InTable());
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

// On the screen, each copter takes some time.
TEST(Propeller, HasSameResultOnScreenAndInSolver) {
    std::string states[2];
    for (bool isShown : {false, true}) {
        TestLevel level;
        constexpr auto Zeppelin = R"({"CardType": "ZeppelinCard", "isRigged": false})";
        level.Put(1, "2H", {-200, 0}).Put(2, "9D", {0, 0}, {1}).Put(3, "JS", {200, 0});
        level.Put(4, "2S", {0, 300}, {5, 6}).Change(Zeppelin).Put(5, "2S", {0, 310}, {6}).Change(Zeppelin).Put(6, "6S", {0, 320});
        level.Start({"8C", "8H", "5C"});
        level.engine->OnlyLogic = !isShown;
        auto start = level.State();
        EXPECT_TRUE(level.Tap(6));
        EXPECT_EQ(level[4].InTable(), isShown) << "this card waits for the one above it";
        for (size_t i = 0; isShown && i < level.played->Executed.size(); ++i)
            if (auto* copter = dynamic_cast<PropellerAction*>(level.played->Executed[i])) {
                auto& play = copter->CreatePickUpAction(*level.engine);
                copter->AddAutoCompleteAction(play);
                level.executor->ExecuteUserAction(play);
            }
        states[isShown] = level.State();
        EXPECT_EQ(level.engine->TableController.GetTableCards().size(), 1u);
        level.Undo();
        EXPECT_EQ(level.State(), start);
    }
    EXPECT_EQ(states[0], states[1]);
}
