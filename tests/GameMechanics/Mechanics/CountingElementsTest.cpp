#include "../TestLevel.h"

#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoard.h"

#include <gtest/gtest.h>

namespace {
std::vector<int32_t> OrderOf(TestLevel& level, std::vector<int32_t> cards) {
    std::sort(cards.begin(), cards.end(), [&](int a, int b) { return level[a].CardIndex < level[b].CardIndex; });
    return cards;
}
}  // namespace

TEST(CuttingBoard, StacksItsCardsAnewWithEveryThirdMove) {
    auto deal = [](TestLevel& level) {
        level.Put(R"({"ElementType": "CuttingBoard", "Id": 100, "Size": [400, 400], "ShuffleCounter": 3})");
        for (int i = 1; i <= 5; ++i)
            level.Put(i, "5H", {i * 20.0f, 0}, i < 5 ? List<int32_t>{i + 1} : List<int32_t>{});
        level.Put(6, "5H", {300, 0}).Start({"9C", "9C", "9C", "9C", "9C", "9C", "9C", "9C"});
    };
    TestLevel level, other;
    deal(level);
    auto start = level.State();
    level.Draw();
    level.Draw();
    auto before = level.State();
    level.Draw();
    auto first = level.State();
    auto order = OrderOf(level, {1, 2, 3, 4, 5});
    EXPECT_EQ(order.front(), 5) << "the one that lay open goes to the bottom";
    EXPECT_TRUE(level[order.back()].IsOpen());
    EXPECT_EQ(level[order.front()].SettingsInfo.BlockedBy.size(), 4);
    EXPECT_EQ(level[6].CardIndex, 6);
    level.Undo();
    EXPECT_EQ(level.State(), before);
    level.Draw();
    EXPECT_EQ(level.State(), first);
    for (int i = 0; i < 3; ++i)
        level.Draw();
    EXPECT_NE(OrderOf(level, {1, 2, 3, 4, 5}), order);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);

    other.config.Seed = 77;
    deal(other);
    for (int i = 0; i < 3; ++i)
        other.Draw();
    EXPECT_EQ(OrderOf(other, {1, 2, 3, 4, 5}), order) << "the same in every game of the level";
}

TEST(Restacking, TriggersSelfActingCardsThatItUncovers) {
    for (auto* element : {R"({"ElementType": "CuttingBoard", "Id": 100, "Size": [400, 400], "ShuffleCounter": 1})",
                          R"({"ElementType": "Dough", "Id": 100, "Size": [400, 400]})"}) {
        TestLevel level;
        level.Put(element).Put(1, "2H", {0, -150}, {2}).Change(R"({"CardType": "FanCard", "isRigged": false})").Put(2, "5H", {0, 150});
        level.Start({"9C", "9C"});
        auto start = level.State();
        level.Draw();
        EXPECT_FALSE(level[1].InTable() || level[2].InTable()) << element;
        auto* undo = level.engine->UndoLogicController.RemoveLastAction();
        auto& shown = undo->Owner->AutoCompleteActions;
        EXPECT_TRUE(std::is_sorted(shown.begin(), shown.end(), [](auto* a, auto* b) { return a->VisualDelay < b->VisualDelay; }))
            << "first the new order, then the fan, then what it blows away";
        EXPECT_GT(shown.back()->VisualDelay, shown.front()->VisualDelay + 1);
        level.executor->ExecuteUserAction(*undo);
        level.UndoAll();
        EXPECT_EQ(level.State(), start);
    }
}

TEST(CuttingBoard, AJokerKeepsTheOrderOfTheCardThatItReplaces) {
    TestLevel level;
    level.Put(R"({"ElementType": "CuttingBoard", "Id": 100, "Size": [400, 400], "ShuffleCounter": 2})");
    level.Put(1, "2H", {}, {2}).Put(2, "5H", {10, 0}, {3}).Put(3, "5H", {20, 0}).Start({"9C", "9C", "9C"});
    auto start = level.State();
    level.Use(RewardType::HappyJoker, 3);
    auto* joker = level.engine->TableController.GetTableCards().back();
    EXPECT_EQ(joker->CardIndex, level[3].CardIndex);
    level.Draw();
    level.Draw();
    EXPECT_FALSE(joker->IsOpen()) << "it is shuffled with the others";
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(MagicArea, GivesItsOpenCardsNewRanks) {
    TestLevel level;
    level.Put(R"({"ElementType": "MagicArea", "Id": 100, "Size": [400, 400], "counter": 3})");
    level.Put(1, "7S", {}, {2}).Put(2, "7S", {10, 0}).Put(3, "7S", {300, 0});
    level.Put(4, "7S", {-150, 0}).Change(R"({"CardType": "Domino", "isRigged": false})");
    level.Start({"9C", "9C", "9C", "9C"});
    auto rank = [&](int card) { return level[card].AsRanked()->GetFullCardRankInfo(); };
    FullCardRankInfo seven{RankOf("7S")};
    auto start = level.State();
    level.Draw();
    level.Draw();
    EXPECT_EQ(rank(2), seven);
    level.Draw();
    auto changed = level.State();
    EXPECT_NE(rank(2), seven);
    EXPECT_NE(rank(4).Main.Rank, rank(4).Secondary.Rank);
    EXPECT_EQ(rank(1), seven) << "it lies below another";
    EXPECT_EQ(rank(3), seven) << "it lies beside the mat";
    level.Undo();
    level.Draw();
    EXPECT_EQ(level.State(), changed);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}

TEST(MegaDealer, WaitsAMoveLongerEachTime) {
    TestLevel level;
    level.Put(R"({"ElementType": "MegaDealer", "Id": 100, "spawnRects": [[0, 0, 2000, 100]]})").Put(1, "5H");
    level.Start({"9C", "9C", "9C", "9C", "9C", "9C", "9C", "9C", "9C", "9C", "9C"});
    auto start = level.State();
    std::string cards;
    for (int i = 0; i < 10; ++i) {
        level.Draw();
        cards += std::to_string(level.engine->TableController.GetTableCards().size());
    }
    EXPECT_EQ(cards, "1222333344");
    for (auto* card : level.engine->TableController.GetTableCards())
        EXPECT_TRUE(std::abs(card->GetPosition().x) <= 450 && card->AsRanked()->RankInfo && !card->Marked);
    level.UndoAll();
    EXPECT_EQ(level.State(), start);
}
