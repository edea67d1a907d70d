#include "../TestLevel.h"

#include "GameMechanics/Mechanics/MomsGift/MomsGiftLevelController.h"
#include "GameMechanics/Mechanics/Streak/StreakController.h"

#include <gtest/gtest.h>

TEST(MomsGift, ReportsTopStockCardsAsItsExtraCards) {
    for (bool isEnabled : {true, false}) {
        TestLevel level;
        level.config.MomsGiftLevelStarter = {isEnabled, 1, 3, {{MomsGiftRewardType::ExtraCard, 2}}};
        level.Put(1, "9H").Start({"5C", "2C", "4D"});
        auto& stock = level.engine->StockController;
        auto& cards = level.engine->Rule<MomsGiftLevelController>().StartExtraCards();
        EXPECT_EQ(stock.CardCount(), isEnabled ? 4 : 2) << "one card has been drawn";
        ASSERT_EQ(cards.size(), isEnabled ? 2u : 0u);
        if (isEnabled) {
            EXPECT_EQ(cards[0], stock.GetCardByIndex(3));
            EXPECT_EQ(cards[1], level.engine->WastePileController.GetTopItem());
        }
    }
}

TEST(MomsGift, ShortensTheStreakAndSendsAnotherCopter) {
    TestLevel level;
    level.config.MomsGiftLevelStarter = {true, 2, 3, {{MomsGiftRewardType::ExtraPropeller, 1}, {MomsGiftRewardType::LessStreak, 3}}};
    auto& streaks = level.config.LevelStreakSettings;
    streaks.StreakEnabled = true;
    streaks.Streaks = {{2, {StreakRewardType::Propeller, 1}}};
    level.Put(1, "9H").Put(2, "2C", {200, 0}).Put(3, "5S", {400, 0}).Put(4, "JC", {600, 0}).Start({"5C", "8D"});
    auto& streak = level.engine->Rule<StreakController>();
    EXPECT_EQ(streak.SlotsTillComplete(), 1) << "a streak always has at least one slot left";
    auto start = level.State();
    EXPECT_TRUE(level.Tap(1));
    EXPECT_TRUE(level.engine->TableController.GetTableCards().empty()) << "two for one colour, and the gift's";
    level.Undo();
    EXPECT_EQ(level.State(), start);
}

// Most levels end before their fourth streak, so the copter must come with the first one.
TEST(MomsGift, SendsItsCopterWithTheFirstStreak) {
    for (int copters : {0, 1}) {
        TestLevel level;
        level.config.MomsGiftLevelStarter = {true, 2, 3, {{MomsGiftRewardType::ExtraPropeller, copters}}};
        auto& streaks = level.config.LevelStreakSettings;
        streaks.StreakEnabled = true;
        streaks.Streaks = {{1, {StreakRewardType::Coins, 20}}, {2, {StreakRewardType::Propeller, 1}}};
        level.Put(1, "6H").Put(2, "2C", {200, 0}).Put(3, "5S", {400, 0}).Put(4, "JC", {600, 0}).Put(5, "JH", {800, 0}).Start({"5C"});
        EXPECT_TRUE(level.Tap(1));
        EXPECT_EQ(level.engine->CoinsEarned, copters ? 0 : 40);
        EXPECT_EQ(level.engine->TableController.GetTableCards().size(), copters ? 1u : 4u) << "two for one colour, and the gift's";
    }
}
