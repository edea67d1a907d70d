/*
 * Estimates how often a simulated player wins a level, by playing it many times in parallel. Each
 * run has its own context, engine and bot, and stores its result in its own slot of a vector.
 * Afterwards a single pass over the slots, in the order of the runs, sums them up and turns the
 * sums into averages.
 */
#include "Simulation/WinRateSimulationManager.h"

#include "GameMechanics/SolitaireEngine.h"
#include "Settings/GameplaySettings.h"
#include "Utility/Log.h"
#include "Utility/Parallel.h"

#include <algorithm>
#include <chrono>

namespace {
struct Game {
    bool isWon = false;
    WinRateBotExecutor::GameStats gameStats;
};

// Adds the level and the seed to the report of a failed move.
struct Context : LevelContext {
    // The leading :: names the type, because the inherited member PropellerHelper hides it here.
    Context(const std::string& name, const ::PropellerHelper& copters) : levelName(name) { PropellerHelper = copters; }
    void ReportError(std::string_view message) override {
        LogError(Compose("Exception in level ", levelName, ", seed ", engine ? engine->StartSeed : 0, ": ", message));
    }
    // Only a reference, so the name must outlive the context.
    const std::string& levelName;
    const SolitaireEngine* engine = nullptr;
};

Game Play(const std::string& levelName, LevelConfig config, const PropellerHelper& copters, WinRateBotType player, uint64_t freeSeed) {
    Context context(levelName, copters);
    SolitaireEngine engine(context, FreeRandom(freeSeed));
    // The engine needs the context first, so the context learns of the engine only now. An error
    // reported before this line shows seed 0.
    context.engine = &engine;
    engine.Initialize(config);
    WinRateBotExecutor bot(engine, player);
    bot.Run();
    return {bot.Won, bot.gameStats};
}

// Adds up the results of all games, then turns the sums into averages.
WinRate Summarize(const std::vector<Game>& games) {
    WinRate all;
    for (auto& [isWon, gameStats] : games) {
        ++all.runs;
        if (isWon)
            ++all.wins;
        all.taps += gameStats.taps;
        all.draws += gameStats.draws;
        all.choices += gameStats.choices;
        all.longestRun += gameStats.longestRun;
        all.idleDraws += gameStats.idleDraws;
        // A maximum over all games, so it is left out of the divisions below.
        all.idleDrawsInRow = std::max(all.idleDrawsInRow, gameStats.idleDrawsInRow);
    }

    // Weighted by draws: 2 idle of 10 and 3 idle of 30 give 5 / 40 = 0.125, not the mean of both
    // shares, 0.15.
    if (all.draws > 0)
        all.idleDraws /= all.draws;  // while all.draws is still the sum
    // Without any runs, this divides by 1 and leaves zeros.
    for (double* sum : {&all.taps, &all.draws, &all.choices, &all.longestRun})
        *sum /= std::max(1, all.runs);
    return all;
}
}  // namespace

WinRate WinRateSimulationManager::RunWinRateTest(const std::string& levelName, const LevelConfig& config, WinRateBotType player,
                                                 int totalRuns, unsigned threads) {
    LogInfo(Compose("Start ", levelName, " Win Rate Test with ", totalRuns, " runs."));
    auto start = std::chrono::steady_clock::now();

    std::vector<Game> games(static_cast<size_t>(std::max(0, totalRuns)));
    auto copters = GameplaySettings::Instance().CreatePropellerHelper();
    // Run i always gets the free seed i + 1, whichever thread plays it, so a repeated test gets
    // the same seeds.
    auto play = [&](size_t i) { games[i] = Play(levelName, config, copters, player, i + 1); };
    InParallel(games.size(), play, threads);
    auto rate = Summarize(games);

    auto time = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
    int momsGift = config.MomsGiftLevelStarter ? config.MomsGiftLevelStarter->CurrentValue : 0;
    LogInfo(Compose("Finished level = ", levelName, " [MG", momsGift, " runs = ", rate.runs, ", wins = ", rate.wins,
                    ", winRate = ", rate.Percent(), "%]  in ", time.count(), " ms."));
    return rate;
}
