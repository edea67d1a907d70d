#include "../TestLevel.h"

#include "GameMechanics/Mechanics/CookieRush/CookieRushInLevelController.h"
#include "GameMechanics/Mechanics/Streak/StreakController.h"

#include <gtest/gtest.h>

TEST(Streak, PaysTwiceForOneColour) {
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
        EXPECT_EQ(level.engine->Rule<CookieRushInLevelController>().Amount, coins) << "a cookie each";
        EXPECT_EQ(streak.SlotsTillComplete(), 6) << "the next one";
        level.Undo();
        EXPECT_EQ(level.State(), almost);
        EXPECT_EQ(streak.CurrentSnapshot.Colors.size(), 4u);
        level.Draw();
        EXPECT_EQ(streak.SlotsTillComplete(), 5) << "a draw empties it";
    }
}
