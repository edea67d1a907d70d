#include "../TestLevel.h"

#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"

#include <gtest/gtest.h>

namespace {
constexpr auto StartsClosed = R"({"EffectType": "Box", "BoxEffectSettings": {"OpenDuration": 2, "CloseDuration": 3}})";

// Makes this many draws. Returns a "+" for each before which card 1 could be played, otherwise a "-".
std::string Rhythm(TestLevel& level, int moves) {
    std::string rhythm;
    for (int i = 0; i < moves; ++i) {
        rhythm += level[1].CanPlay() ? '+' : '-';
        level.Draw();
    }
    return rhythm;
}
}  // namespace

TEST(Box, OpensAndClosesByItself) {
    struct Case {
        const char* settings;
        const char* rhythm;
    };
    for (auto [settings, rhythm] : {
             Case{R"("OpenDuration": 2, "CloseDuration": 3)", "---++---++"},
             Case{R"("OpenDuration": 2, "CloseDuration": 3, "InitialCounter": 1)", "-++---++--"},
             Case{R"("StartOpen": true, "OpenDuration": 3, "CloseDuration": 2)", "+++--+++--"},
             Case{R"("StartOpen": true, "OpenDuration": 3, "CloseDuration": 2, "InitialCounter": 1)", "+--+++--++"},
         }) {
        TestLevel level;
        level.Put(1, "7H").With(Compose(R"({"EffectType": "Box", "BoxEffectSettings": {)", settings, "}}"));
        level.Start({"2H", "2H", "2H", "2H", "2H", "2H", "2H", "2H", "2H", "2H", "2H", "2H"});
        auto start = level.State();
        EXPECT_EQ(Rhythm(level, 10), rhythm) << settings;
        level.UndoAll();
        EXPECT_EQ(level.State(), start);
    }
}

// The box also counts the move that uncovers its card, and moves with other cards.
TEST(Box, CountsFromTheMoveThatUncoversItsCard) {
    TestLevel level;
    level.Put(1, "7H", {}, {2})
        .With(
            R"({"EffectType": "Box", "BoxEffectSettings": {"StartOpen": true, "OpenDuration": 3, "CloseDuration": 2, "InitialCounter": 2}})");
    level.Put(2, "3S", {10, 0}).Put(3, "4D", {300, 0}).Start({"2H", "2H", "2H"});
    level.Draw();
    level.Tap(2);
    EXPECT_TRUE(level[1].CanPlay());
    level.Tap(3);
    EXPECT_FALSE(level[1].CanPlay());
}

TEST(Box, OpensForAWildcardThatIsBought) {
    TestLevel level;
    level.Put(1, "7H").With(StartsClosed).Start({"2H", "2H", "2H"});
    auto closed = level.State();
    level.executor->ExecuteUserAction(level.engine->Make<BuyWildcardAction>(WildcardBuyType::Buy, 0));
    EXPECT_TRUE(level.Tap(1));
    level.UndoAll();
    level.Draw();
    level.Undo();
    EXPECT_EQ(level.State(), closed);
}

// A PackedBox is a Box with a ribbon. A Box opens and closes every few moves. The move that removes the ribbon doesn't count as one of
// them.
TEST(PackedBox, WorksLikeBoxAfterMatchingCardUnwrapsIt) {
    TestLevel level;
    level.Put(1, "7H").With(
        R"({"EffectType": "PackedBox", "BoxEffectSettings": {"OpenDuration": 2, "CloseDuration": 3},
            "CardFiltersList": {"CardFilters": [{"FilterType": "Suit", "TargetSuit": "Hearts"}]}})");
    level.Start({"6S", "6S", "6S", "6S", "6S", "6S", "2H", "2D"});
    auto start = level.State();
    EXPECT_FALSE(level.Tap(1)) << "the waste card has another suit";
    level.Draw();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(Rhythm(level, 4), "---+");
    level.Undo();
    level.Undo();
    level.executor->ExecuteUserAction(level.engine->Make<BuyWildcardAction>(WildcardBuyType::Buy, 0));
    EXPECT_TRUE(level.Tap(1)) << "a wildcard that is bought opens it";
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(MagicBox, ChangesRankOfItsCardWhenItCloses) {
    TestLevel level;
    level.Put(1, "7H").With(R"({"EffectType": "MagicBox", "BoxEffectSettings": {"StartOpen": true}})");
    level.Start({"2H", "2H", "2H", "2H", "2H", "2H", "2H"});
    auto rank = [&] { return level[1].AsRanked()->RankInfo; };
    std::vector<CardRankInfo> ranks{rank()};
    for (int i = 0; i < 4; ++i) {
        level.Draw();
        ranks.push_back(rank());
    }
    EXPECT_EQ(ranks[0], RankOf("7H"));
    EXPECT_FALSE(ranks[1] == ranks[0]);
    EXPECT_EQ(ranks[1], ranks[2]);
    EXPECT_FALSE(ranks[3] == ranks[2]);
    for (int i = 4; i-- > 0;) {
        level.Undo();
        EXPECT_EQ(rank(), ranks[static_cast<size_t>(i)]);
    }
}
