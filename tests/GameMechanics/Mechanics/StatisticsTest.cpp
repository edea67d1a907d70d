#include "../TestLevel.h"

#include "GameMechanics/Data/RewardType.h"
#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/Mechanics/Wildcard/BuyWildcardAction.h"

#include <gtest/gtest.h>

namespace {
// A level of a real player, whose purchases are recorded.
struct CountedLevel : TestLevel {
    struct Notes : LevelContext {
        void OnCurrencyUsed(SolitaireEngine&, RewardType type, int32_t amount, LevelPayment payment) override {
            text += Compose(NameOf(type), ' ', amount, ' ', static_cast<int>(payment), "; ");
        }
        void OnCardsMissed(SolitaireEngine&, int32_t count) override { text += Compose("missed ", count, "; "); }
        std::string text;
    } notes;

    // Starts the level, then creates its engine again with statistics, which Start() leaves out.
    CountedLevel& Begin(std::initializer_list<const char*> stock) {
        Start(stock);
        config.LevelAnalytics.UseAnalytics = true;
        engine.emplace(notes, FreeRandom(7));
        engine->OnlyLogic = false;  // as on a player's screen; otherwise draws aren't counted
        engine->Initialize(config);
        executor.emplace(*engine);
        Draw();
        return *this;
    }
    const LevelStats& Stats() { return engine->Rule<LevelStatsController>().Stats; }
};
}  // namespace

TEST(Statistics, CountDrawsAndMoves) {
    CountedLevel level;
    level.Put(1, "8H", {-200, 0}).Put(2, "2H");
    level.Begin({"3S", "KS", "JS", "9S", "7C"});
    auto& stats = level.Stats();
    EXPECT_EQ(stats.StartDeckSize, 5);
    EXPECT_FALSE(level.Tap(2)) << "it doesn't fit, so it is no move";
    level.Draw();
    level.Draw();
    level.Undo();
    EXPECT_EQ(std::tuple(stats.TotalActions, stats.NextCards, stats.NextDeckCards, stats.MaxStockStreak), std::tuple(3, 2, 2, 3));
    EXPECT_TRUE(level.Tap(1));
    level.Draw();
    EXPECT_EQ(std::tuple(stats.TotalActions, stats.NextCards, stats.NextDeckCards, stats.MaxStockStreak), std::tuple(5, 3, 3, 3));
    EXPECT_EQ(level.notes.text, "missed 1; missed 1; ");
}

TEST(Statistics, SubtractStreakRewardsAfterUndo) {
    using enum StreakRewardType;
    struct Case {
        StreakRewardType reward;
        int jokers, wildcards;
    };
    for (auto [reward, jokers, wildcards] : {Case{ExtraCard, 0, 0}, {Wildcard, 0, 2}, {DoubleJoker, 2, 0}})
        for (bool byDraws : {false, true}) {
            CountedLevel level;
            level.Put(1, "8H", {-200, 0}).Put(2, "9S").Put(3, "3H", {200, 0});
            auto& streaks = level.config.LevelStreakSettings;
            (byDraws ? streaks.NextStreakEnabled : streaks.StreakEnabled) = true;
            (byDraws ? streaks.NextCardStreaks : streaks.Streaks) = {{2, {reward, 2}}};
            level.Begin({"3S", "KS", "JS", "9S", "7C"});
            for (int time = 0; time < 2; ++time) {
                byDraws ? level.Draw() : void(level.Tap(1));
                byDraws ? level.Draw() : void(level.Tap(2));
                auto& stats = level.Stats();
                EXPECT_EQ(std::tuple(stats.StreaksCompleted, stats.ExtraStreakCards, stats.SpawnJokers, stats.SpawnWildcards),
                          std::tuple(byDraws ? 0 : 1, 2, jokers, wildcards));
                level.Undo();
                level.Undo();
                EXPECT_EQ(std::tuple(stats.StreaksCompleted, stats.ExtraStreakCards, stats.SpawnJokers, stats.SpawnWildcards),
                          std::tuple(0, 0, 0, 0));
                EXPECT_EQ(stats.ExtraEffectCards, 0);
            }
        }
}

TEST(Statistics, CountUsedBoostersAndWildcards) {
    CountedLevel level;
    level.Put(1, "8H", {-200, 0}).Put(2, "2H");
    level.Begin({"3S", "7C"});
    auto execute = [&](auto& action) { level.executor->ExecuteUserAction(action); };
    execute(Booster::Get(RewardType::Broom).CreateAction(*level.engine, level[2]));
    level.Undo();
    execute(level.engine->Make<BuyWildcardAction>(WildcardBuyType::Buy, 900));
    level.Undo();
    execute(level.engine->Make<BuyBoosterAction>(RewardType::TrashCan, 500));
    EXPECT_EQ(level.notes.text, "Broom 1 0; Broom -1 0; Wildcard 1 1; Wildcard -1 1; TrashCan 1 1; ");
    auto& stats = level.Stats();
    EXPECT_EQ(std::tuple(stats.BroomSpent, stats.WildcardSpent, stats.TrashCanSpent), std::tuple(2, 0, 1));
}
