#include "Simulation/BotSimulatorManager.h"

#include "GameMechanics/Bots/BestPathBot.h"
#include "GameMechanics/Bots/BotExecutor.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Parallel.h"

#include <algorithm>

namespace {
struct Simulation {
    const std::string& levelName;
    const LevelSettingsInput& level;
    const BotSettings& settings;
    const BotInput input = settings.GetInput(level.Board);

    // One after the other: each may stop as soon as it can't do better than those before.
    std::optional<BotRunStatistics> RunTriesForSeed(int64_t seed) const {
        bool isRandom = settings.BotType == BotType::Standard && input.IsRandomAlgorithm();
        BotSeedMinLock seedMinLock;
        std::optional<BotRunStatistics> best;
        for (int i = 0; i < (isRandom ? settings.randomTriesPerSeed : 1); ++i)
            Guard(Compose("Failed to run seed ", seed, " of ", levelName), [&] {
                for (auto& run : SingleRun(seed, static_cast<uint64_t>(i) + 1, seedMinLock))
                    if (!run.IsFaulted) {
                        seedMinLock.Save(run.OnlyDeckNextCard);
                        if (!best || run < *best)
                            best = run;
                    }
            });
        return best;
    }

    std::vector<BotRunStatistics> SingleRun(int64_t seed, uint64_t freeSeed, BotSeedMinLock& seedMinLock) const {
        auto run = [&](IBot& bot) {
            bot.Initialize(seed, levelName, level, input, LevelDifficulty::Regular, 0, &seedMinLock);
            bot.Run();
            return bot.CandidateStats();
        };
        if (settings.BotType == BotType::BestPath) {
            BestPathBot bot;
            return run(bot);
        }
        BotExecutor bot;
        bot.SetFreeSeed(freeSeed);
        return run(bot);
    }
};
}  // namespace

std::vector<BotRunStatistics> BotSimulatorManager::RunBotWithVersion(const std::string& levelName, const LevelSettingsInput& level,
                                                                     const BotSettings& settings, unsigned threads) {
    auto seeds = settings.GenerateSeeds(level.Seeds);
    LogInfo(Compose("Start ", levelName, " simulation with ", seeds.size(), " bots."));
    Simulation simulation{levelName, level, settings};
    std::vector<std::optional<BotRunStatistics>> found(seeds.size());
    std::atomic<size_t> progress = 0;
    size_t step = std::max<size_t>(1, seeds.size() / 10);
    InParallel(
        seeds.size(),
        [&](size_t i) {
            found[i] = simulation.RunTriesForSeed(seeds[i]);
            if (size_t done = ++progress; done % step == 0)
                LogInfo(Compose(levelName, " progress = ", static_cast<double>(done) / static_cast<double>(seeds.size()) * 100, "%"));
        },
        threads);

    std::vector<BotRunStatistics> best;
    for (auto& run : found)
        if (run)
            best.push_back(*run);
    return best;
}
