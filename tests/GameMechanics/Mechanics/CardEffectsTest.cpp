#include "../TestLevel.h"

#include "GameMechanics/UserActions/PlayRegularCardAction.h"

#include <gtest/gtest.h>

namespace {
std::string Table(TestLevel& level) {
    std::string text;
    for (auto* card : level.engine->TableController.GetTableCards())
        if (auto* ranked = card->AsRanked())
            text += Compose(ranked->RankInfo.Rank, ' ', NameOf(ranked->RankInfo.CardSuit), " at ", card->GetSettings().rotation.z, ", ");
    return text;
}
}  // namespace

// The ranks of the cards don't matter.
TEST(CardEffects, CoversOpenOnlyForMatchingWasteCards) {
    struct Case {
        const char *effect, *waste;
        bool opens;
    };
    constexpr auto RedJelly =
        R"({"EffectType": "Jelly", "CardFiltersList": {"CardFilters": [{"FilterType": "Color", "TargetColor": "Red"}]}})";
    constexpr auto Clubs =
        R"({"EffectType": "Oyster", "Parameter": 6, "CardFiltersList": {"CardFilters": [{"FilterType": "Suit", "TargetSuit": "Clubs"}]}})";
    constexpr auto Anything = R"({"EffectType": "Oyster", "Parameter": 6})";
    for (auto [effect, waste, opens] : {Case{RedJelly, "7D", true}, Case{RedJelly, "8S", false}, Case{Clubs, "2C", true},
                                        Case{Clubs, "2S", false}, Case{Anything, "2S", true}}) {
        TestLevel level;
        level.Put(1, "7S").With(effect).Start({"3H", "3H", waste});
        auto start = level.State();
        EXPECT_EQ(level.Tap(1), opens) << effect << waste;
        EXPECT_EQ(level[1].HasOverridenEffects(), !opens);
        EXPECT_TRUE(level[1].InTable()) << "only its cover has gone";
        level.UndoAll();
        EXPECT_EQ(level.State(), start);
    }
}

TEST(CardEffects, IvyGrowsBackWithinSixMoves) {
    TestLevel level;
    level.Put(1, "9S").With(R"({"EffectType": "Oyster", "Parameter": 6})").Start({"2C", "2C", "2C", "2C", "2C", "2C", "2C", "2C", "2C"});
    level.Draw();
    level.Tap(1);
    for (int move = 1; move <= 6; ++move) {
        EXPECT_FALSE(level[1].HasOverridenEffects()) << move;
        level.Draw();
    }
    EXPECT_TRUE(level[1].HasOverridenEffects());
}

// The bomb explodes with the third move. An undo restores it with its count, and the same move brings the same cards again.
TEST(CardEffects, ABombBurstsIntoThreeCards) {
    TestLevel level;
    level.Put(1, "7S").With(R"({"EffectType": "Bomb", "Parameter": 3})").Put(2, "3H", {300, 0}).Start({"2C", "2C", "2C", "2C"});
    level.Draw();
    EXPECT_TRUE(level.Tap(2));
    auto before = level.State();
    level.Draw();
    auto burst = Table(level);
    EXPECT_FALSE(level[1].InTable());
    EXPECT_EQ(level.engine->TableController.GetTableCards().size(), 3u);
    level.Undo();
    EXPECT_EQ(level.State(), before);
    level.Draw();
    EXPECT_EQ(Table(level), burst);
}

TEST(CardEffects, CountersWrapAroundBetweenKingAndAce) {
    struct Case {
        const char *rank, *settings, *next;
    };
    for (auto [rank, settings, next] :
         {Case{"KS", R"("Increment": true, "CounterValue": 2)", "2S"}, Case{"AH", R"("Increment": false)", "KH"}}) {
        TestLevel level;
        level.Put(1, rank, {}, {2}).With(Compose(R"({"EffectType": "Counter", )", settings, "}")).Put(2, "3H", {10, 0});
        level.Start({"2C", "2C", "2C"});
        EXPECT_TRUE(level.Tap(2));
        EXPECT_EQ(level[1].AsRanked()->RankInfo, RankOf(rank)) << "the move that uncovers it doesn't count";
        level.Draw();
        EXPECT_EQ(level[1].AsRanked()->RankInfo, RankOf(next));
        level.Undo();
        EXPECT_EQ(level[1].AsRanked()->RankInfo, RankOf(rank));
    }
}

// Each play breaks one seal; of the upper two, the last one breaks first.
TEST(CardEffects, SealsBreakWhenMatchingCardsArePlayed) {
    TestLevel level;
    level.Put(1, "9S").With(
        R"({"EffectType": "Tied", "CardFiltersList": {"CardFilters": [{"TargetColor": "Red"}, {"TargetColor": "Red"},
                                                                      {"FilterType": "Suit", "TargetSuit": "Spades"}]}})");
    level.Put(2, "3S", {200, 0}).Put(3, "4H", {400, 0}).Put(4, "5C", {600, 0}).Put(5, "6D", {800, 0}).Put(6, "7H", {1000, 0});
    level.Start({"8C", "2D"});
    struct Case {
        int card;
        const char* seals;
    };
    std::vector<std::string> states{level.State()};
    for (auto [card, seals] : {Case{2, "seals 110"}, Case{3, "seals 100"}, Case{4, "seals 100"}, Case{5, "seals 000"}}) {
        EXPECT_FALSE(level[1].CanPlay()) << "before " << card;
        EXPECT_TRUE(level.Tap(card));
        EXPECT_NE(level.State().find(seals), std::string::npos) << seals << " after " << card;
        states.push_back(level.State());
    }
    level.Draw();
    EXPECT_TRUE(level.Tap(1));
    for (level.Undo(), level.Undo(); !states.empty(); states.pop_back()) {
        EXPECT_EQ(level.State(), states.back());
        if (states.size() > 1)
            level.Undo();
    }
}

TEST(CardEffects, HappyJokerRemovesSplitEffect) {
    TestLevel level;
    level.Put(1, "7H").With(R"({"EffectType": "Split"})").Start({"6C"});
    auto start = level.State();
    level.Use(RewardType::HappyJoker, 1);
    EXPECT_EQ(level.State().find("Split"), std::string::npos);
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

// A split card always leaves the same two cards, and only once, when the player plays it.
TEST(CardEffects, SplitCardLeavesTwoCardsThatAddUpToItsRank) {
    TestLevel level;
    level.Put(12, "7H", {0, 50}).With(R"({"EffectType": "Split"})").Put(1, "3S", {-150, 0}).Start({"6C"});
    auto before = level.State();
    for (int turn = 0; turn < 2; ++turn) {
        EXPECT_TRUE(level.Tap(12));
        EXPECT_EQ(level.engine->WastePileController.GetTopItem(), &level[12]);
        auto cards = level.engine->TableController.GetTableCards();
        ASSERT_EQ(cards.size(), 3u);
        EXPECT_EQ(cards[1]->AsRanked()->RankInfo, RankOf("AH"));
        EXPECT_EQ(cards[1]->GetPosition(), Vector3(143, 50));
        EXPECT_EQ(cards[2]->AsRanked()->RankInfo, RankOf("6H"));
        EXPECT_FALSE(level[1].IsOpen()) << "the second one lies on it";
        EXPECT_TRUE(cards[2]->GetEffects().empty());
        level.Undo();
        EXPECT_EQ(level.State(), before);
    }
    auto& sweep = level.engine->Make<PlayRegularCardAction>(level[12]);
    sweep.SetForced(ForceActionSource::Booster);
    sweep.Parent = &level.engine->Make<StockAction>(false);
    level.executor->ExecuteUserAction(sweep);
    EXPECT_EQ(level.engine->TableController.GetTableCards().size(), 1u);
}

TEST(CardEffects, ReportInvalidSettings) {
    struct Case {
        const char *effect, *card, *fault;
    };
    for (auto [effect, card, fault] : {
             Case{R"({"EffectType": "Bomb", "Parameter": 0})", "{}", "Bomb Parameter is 0"},
             Case{R"({"EffectType": "Bomb", "Parameter": -1})", "{}", "Bomb Parameter is 0"},
             Case{R"({"EffectType": "Jelly"})", "{}", "Card filter not set for Jelly"},
             Case{R"({"EffectType": "Oyster", "Parameter": 5})", "{}", "We always use value 6 for Oyster parameter!"},
             Case{R"({"EffectType": "Counter", "CounterValue": 3})", "{}", "Counter Value must not be bigger than 2"},
             Case{R"({"EffectType": "Counter"})", R"({"CardType": "Joker"})", "Counter Effect can not be set on Joker"},
             Case{R"({"EffectType": "PaintRoller"})", R"({"CardType": "Joker"})", "Shifter can be placed only on Regular Card!"},
             Case{R"({"EffectType": "PaintRoller"})", "{}", ""},
             Case{R"({"EffectType": "Tied"})", "{}", "Filters not set for tied card!"},
             Case{R"({"EffectType": "Split"})", R"({"CardType": "Joker"})", "Split Effect can only be placed on cards with Rank!"},
             Case{R"({"EffectType": "Split"})", R"({"position": {"x": 340}})", "Split card will go outside of the table."},
             Case{R"({"EffectType": "Split", "isVertical": true})", R"({"position": {"x": 340}})", ""},
             Case{R"({"EffectType": "Split", "isVertical": true})", R"({"position": {"y": -470}})",
                  "Split card will go outside of the table."},
         }) {
        TestLevel level;
        level.Put(1, "7S").Change(card).With(effect);
        EXPECT_EQ(level.last->Validate(level.config.LevelSettings), fault);
    }
}
