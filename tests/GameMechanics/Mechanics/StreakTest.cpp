#include "../TestLevel.h"

#include "GameMechanics/Mechanics/CookieRush/CookieRushInLevelController.h"
#include "GameMechanics/Mechanics/Streak/StreakController.h"

#include <gtest/gtest.h>

TEST(Streak, PaysDoubleWhenAllCardsHaveSameColour) {
    struct Case {
        const char* fourth;
        int coins;
    };
    for (auto [fourth, coins] : {Case{"6H", 40}, Case{"6S", 20}}) {
        TestLevel level;
        auto& streaks = level.config.LevelStreakSettings;
        streaks.StreakEnabled = true;
        level.config.LevelLiveEvents.EnabledCookieRush = true;
        streaks.Streaks = {{5, {StreakRewardType::Coins, 20}}, {6, {StreakRewardType::Wildcard, 1}}};
        int id = 0;
        for (auto* rank : {"3D", "4H", "5D", fourth, "7D", "KC"}) {
            ++id;
            level.Put(id, rank, {150.0f * static_cast<float>(id), 0});
        }
        level.Start({"9C", "2C"});
        auto& streak = level.engine->Rule<StreakController>();
        for (int card = 1; card < 5; ++card)
            EXPECT_TRUE(level.Tap(card));
        auto almost = level.State();
        EXPECT_EQ(level.engine->CoinsEarned, 0);
        EXPECT_TRUE(level.Tap(5));
        EXPECT_EQ(level.engine->CoinsEarned, coins);
        EXPECT_EQ(level.engine->Rule<CookieRushInLevelController>().Amount, coins) << "each coin brings a cookie";
        EXPECT_EQ(streak.SlotsTillComplete(), 6) << "the next streak has begun";
        level.Undo();
        EXPECT_EQ(level.State(), almost);
        EXPECT_EQ(streak.CurrentSnapshot.Colors.size(), 4u);
        level.Draw();
        EXPECT_EQ(streak.SlotsTillComplete(), 5) << "a draw empties it";
    }
}

// Each draw adds to this kind of streak, and playing a card resets it. Its random cards come in a fixed order, which an undo restores.
TEST(Streak, DrawsBringRandomCardsInFixedOrder) {
    TestLevel level;
    auto& streaks = level.config.LevelStreakSettings;
    streaks.StreakEnabled = false;
    streaks.NextStreakEnabled = true;
    streaks.NextCardStreaks = {{3, {StreakRewardType::Random, 3}}};
    streaks.StreakRandomCards = {CardSettingsInfo::CreateDefaultSettings(CardType::Wildcard),
                                 CardSettingsInfo::CreateDefaultSettings(CardType::DoubleJoker)};
    level.Put(1, "5H").Put(2, "9H", {300, 0}).Start({"2C", "2D", "2C", "2D", "4S", "2C"});
    auto& streak = level.engine->Rule<NextCardStreakController>();
    auto& stock = level.engine->StockController;
    level.Draw();
    EXPECT_EQ(streak.SlotsTillComplete(), 2);
    EXPECT_TRUE(level.Tap(1));
    EXPECT_EQ(streak.SlotsTillComplete(), 3);
    level.Draw();
    level.Draw();
    auto almost = level.State();
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(streak.GetNextRandom()->CardType, CardType::DoubleJoker);
        level.Draw();
        using enum CardType;
        std::vector<CardType> next;  // they all fit, so the newest one lies on top
        for (int i = 1; i <= 4; ++i)
            next.push_back(stock.GetCardByIndex(stock.CardCount() - i)->CardType());
        EXPECT_EQ(next, (std::vector{DoubleJoker, Wildcard, DoubleJoker, Regular}));
        EXPECT_EQ(streak.GetNextRandom()->CardType, Wildcard);
        level.Undo();
        EXPECT_EQ(level.State(), almost);
    }
}
