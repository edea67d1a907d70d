#include "Simulation/BotSimulatorManager.h"

#include "GameMechanics/Bots/BestPathBot.h"
#include "GameMechanics/Bots/BotExecutor.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Parallel.h"
#include "Utility/Random/Random.h"

#include <algorithm>

namespace {
constexpr int MostRunsInVain = 5;  // some levels have no such deal

struct Simulation {
    const std::string& levelName;
    const LevelSettingsInput& level;
    const BotSettings& settings;
    BroughtGift gift;
    const BotInput input = settings.GetInput(level, gift);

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
                                                                     const BotSettings& settings, BroughtGift gift, unsigned threads) {
    auto seeds = settings.GenerateSeeds(level.Seeds);
    LogInfo(Compose("Start ", levelName, " simulation with ", seeds.size(), " bots."));
    Simulation simulation{levelName, level, settings, gift};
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

// The first of these seeds whose best way needs so many cards. Later ones don't even begin, earlier ones are played to their
// end: so the answer is always the same.
static std::optional<BotRunStatistics> FindFirst(const Simulation& simulation, const std::vector<int64_t>& seeds, int cards,
                                                 unsigned threads) {
    std::vector<std::optional<BotRunStatistics>> found(seeds.size());
    std::atomic<size_t> first = seeds.size();
    InParallel(
        seeds.size(),
        [&](size_t i) {
            if (i > first)
                return;
            found[i] = simulation.RunTriesForSeed(seeds[i]);
            if (found[i] && found[i]->OnlyDeckNextCard == cards)
                for (size_t now = first; i < now && !first.compare_exchange_weak(now, i);) {
                }
        },
        threads);
    return first < seeds.size() ? found[first] : std::nullopt;
}

std::vector<BotOutputData> BotSimulatorManager::RunBotsWithMomsGift(const std::string& levelName, const LevelSettingsInput& level,
                                                                    const BotSettings& settings, BroughtGift gift, int wanted,
                                                                    unsigned threads) {
    std::vector<BotOutputData> outputs;
    int cards = level.GetMomsGiftIdealDeckSize();
    Simulation simulation{levelName, level, settings, gift};
    FreeRandom random(static_cast<uint64_t>(gift.momGiftLevel) * 2 + gift.superCopterEnabled);
    std::vector<int64_t> seeds(static_cast<size_t>(std::max(0, settings.seedCount)));
    int inVain = 0;
    while (cards > 0 && static_cast<int>(outputs.size()) < wanted && inVain < MostRunsInVain) {
        for (auto& seed : seeds)
            seed = static_cast<int64_t>(random.Next() >> 1);
        auto run = FindFirst(simulation, seeds, cards, threads);
        if (!run) {
            ++inVain;
            continue;
        }
        LogInfo("Found MomsGift seed earlier...");
        outputs.push_back({.Seed = run->Seed,
                           .IdealDeckSize = run->OnlyDeckNextCard,
                           .TotalActions = run->TotalMoves,
                           .TotalStreaks = run->TotalStreaks});
    }
    return outputs;
}
