#include "Simulation/BotSimulatorManager.h"
#include "Simulation/WinRateBotFactory.h"
#include "Simulation/WinRateSimulationManager.h"

#include "Settings/Levels/LevelSettingsLoader.h"
#include "Utility/Log.h"

#include <gtest/gtest.h>

namespace {
BotSettings NewSeeds(int count) {
    BotSettings settings;
    settings.reuseSeeds = false;
    settings.seedCount = count;
    settings.randomTriesPerSeed = 5;
    return settings;
}
}  // namespace

TEST(Simulation, AnswersTheSameWithAnyNumberOfThreads) {
    auto level = LevelSettingsLoader::Load(3).Input;
    for (auto type : {BotType::Standard, BotType::BestPath}) {
        auto settings = NewSeeds(type == BotType::Standard ? 40 : 3);
        settings.BotType = type;
        auto describe = [&](unsigned threads) {
            std::string text;
            for (auto& run : BotSimulatorManager::RunBotWithVersion("Level3", level, settings, threads))
                text += Compose(run.Seed, ": ", run.OnlyDeckNextCard, " cards, ", run.TotalMoves, " moves\n");
            return text;
        };
        auto alone = describe(1);
        EXPECT_NE(alone, "");
        EXPECT_EQ(alone, describe(16));
    }

    auto config = WinRateBotFactory::CreateConfig(level, {.UserDifficulty = LevelDifficulty::Regular, .InternalLevel = 3}, 3);
    auto test = [&](unsigned threads) {
        return WinRateSimulationManager::RunWinRateTest("Level3", config, WinRateBotType::Thinking, 100, threads);
    };
    auto alone = test(1), together = test(16);
    EXPECT_EQ(alone.runs, 100);
    EXPECT_GT(alone.wins, 50);
    EXPECT_EQ(alone.wins, together.wins);
    EXPECT_EQ(alone.taps, together.taps);
}

TEST(Simulation, TakesStoredSeedsOrNewOnes) {
    LevelSettingsSeeds stored;
    stored.botOutputs.resize(2);
    stored.botOutputs[0].Seed = 70;
    stored.botOutputs[1].Seed = 50;
    using Seeds = std::vector<int64_t>;
    EXPECT_EQ(BotSettings().GenerateSeeds(stored), (Seeds{70, 50}));
    EXPECT_EQ(NewSeeds(3).GenerateSeeds(stored), (Seeds{2, 3, 4}));
    auto settings = NewSeeds(100);
    settings.randomizeSeeds = true;
    for (int64_t seed : settings.GenerateSeeds(stored))
        EXPECT_GE(seed, 0);
}

TEST(Simulation, SetsUpALevelAsItIsAtItsPlaceInTheJourney) {
    LevelJourneySettings journey{.UserDifficulty = LevelDifficulty::Hard, .InternalLevel = 14, .ExtraStartCards = 1};
    struct Case {
        int level;
        bool streak, nextStreak, rig;
    };
    for (auto [level, streak, nextStreak, rig] :
         {Case{2, false, false, true}, {3, true, false, true}, {99, true, true, true}, {100, true, true, false}}) {
        auto config = WinRateBotFactory::CreateConfig({}, journey, level);
        EXPECT_EQ(config.LevelJourneySettings.ExtraStartCards, 1);
        EXPECT_EQ(config.LevelStreakSettings.StreakEnabled, streak) << level;
        EXPECT_EQ(config.LevelStreakSettings.NextStreakEnabled, nextStreak) << level;
        EXPECT_EQ(config.LevelWallet.FirstBuyRig.has_value(), rig) << level;
    }
}
