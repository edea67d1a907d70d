#include "Simulation/BotSimulatorManager.h"

#include "GameMechanics/Bots/BestPathBot.h"
#include "GameMechanics/Bots/BotExecutor.h"
#include "Simulation/WinRateSimulationManager.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"
#include "Utility/Parallel.h"
#include "Utility/Random/Random.h"

#include <algorithm>

namespace {
constexpr int MaxRuns = 400, MaxFailedRuns = 5;  // limits for levels that have hardly any deal of the wanted kind

struct Simulation {
    const std::string& levelName;
    const LevelSettingsInput& level;
    const BotSettings& settings;
    BroughtGift gift;
    const BotInput input = settings.GetInput(level, gift);

    // Finds out with how few cards the level can be won if it is dealt with this seed. Bots that play at random try it many times. Runs the
    // tries one after the other, because each can stop as soon as it needs more cards than the best one before.
    std::optional<BotRunStatistics> RunTriesForSeed(int64_t seed) const {
        bool isRandom = settings.BotType == BotType::Standard && input.IsRandomAlgorithm();
        int tries = isRandom ? settings.randomTriesPerSeed : 1;
        BotSeedMinLock seedMinLock;
        std::optional<BotRunStatistics> best;

        auto runTry = [&](uint64_t freeSeed) {
            for (auto& run : SingleRun(seed, freeSeed, seedMinLock)) {
                if (run.IsFaulted)
                    continue;
                seedMinLock.Save(run.OnlyDeckNextCard);  // the number of cards that this try has drawn
                if (!best || run < *best)
                    best = run;
            }
        };

        for (int i = 0; i < tries; ++i)
            Guard(Compose("Failed to run seed ", seed, " of ", levelName), [&] { runTry(static_cast<uint64_t>(i) + 1); });
        return best;
    }

    // Lets a new bot play the seed, and returns the won game that it proposes, or an empty list. Only a BotExecutor uses the last two
    // arguments: freeSeed for its random choices, and seedMinLock to end a random game that needs more cards than the best one before.
    std::vector<BotRunStatistics> SingleRun(int64_t seed, uint64_t freeSeed, BotSeedMinLock& seedMinLock) const {
        auto run = [&](IBot& bot) {
            bot.Initialize(seed, levelName, level, input, LevelDifficulty::Regular, /*numOfRiggedCards=*/0, &seedMinLock);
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
    std::vector<std::optional<BotRunStatistics>> bestRuns(seeds.size());
    std::atomic<size_t> finishedSeeds = 0;
    size_t seedsPerMessage = std::max<size_t>(1, seeds.size() / 10);
    auto runSeed = [&](size_t i) {
        bestRuns[i] = simulation.RunTriesForSeed(seeds[i]);
        size_t finished = ++finishedSeeds;
        if (finished % seedsPerMessage == 0)
            LogInfo(Compose(levelName, " progress = ", static_cast<double>(finished) / static_cast<double>(seeds.size()) * 100, "%"));
    };
    InParallel(seeds.size(), runSeed, threads);

    std::vector<BotRunStatistics> wonRuns;
    for (auto& run : bestRuns)
        if (run)
            wonRuns.push_back(*run);
    return wonRuns;
}

// Returns the first seed whose best game needs exactly this number of cards. Skips the seeds after a match, but finishes those before it,
// so the result doesn't depend on the number of threads.
static std::optional<BotRunStatistics> FindFirst(const Simulation& simulation, const std::vector<int64_t>& seeds, int cards,
                                                 unsigned threads) {
    std::vector<std::optional<BotRunStatistics>> bestRuns(seeds.size());
    std::atomic<size_t> firstMatch = seeds.size();
    auto runSeed = [&](size_t i) {
        if (i > firstMatch)
            return;
        bestRuns[i] = simulation.RunTriesForSeed(seeds[i]);
        bool isMatch = bestRuns[i] && bestRuns[i]->OnlyDeckNextCard == cards;
        if (!isMatch)
            return;

        // Lower firstMatch to i, unless another thread has found an earlier match.
        size_t known = firstMatch;
        while (i < known && !firstMatch.compare_exchange_weak(known, i)) {
        }
    };
    InParallel(seeds.size(), runSeed, threads);
    return firstMatch < seeds.size() ? bestRuns[firstMatch] : std::nullopt;
}

// Collects deals for players with Mom's Gift, who get a random one of them. On average over all deals, a player who plans ahead must win
// at least as often as DesiredWinRate says, and clearly more often than a player who taps any card that fits.
class FairDeals {
public:
    FairDeals(const std::string& levelName, const LevelConfig& config, unsigned threads)
        : _levelName(levelName),
          _config(config),
          _threads(threads) {}

    // Returns false and leaves the deal out if the deals would become too hard with it, or too easy for
    // players who tap any card that fits.
    bool Add(int64_t seed) {
        constexpr int Games = 40, Advantage = 20;
        double wanted = _config.LevelJourneySettings.DesiredWinRate;
        if (wanted <= 0)
            return true;

        _config.Seed = seed;
        auto measureWinRate = [&](WinRateBotType player) {
            return WinRateSimulationManager::RunWinRateTest(_levelName, _config, player, Games, _threads).Percent();
        };
        double thinking = _thinking + measureWinRate(WinRateBotType::Thinking);
        double random = _random + measureWinRate(WinRateBotType::Random);
        int count = _count + 1;
        bool isTooHard = thinking < wanted * count;
        bool isTooEasyForRandomTaps = thinking - random < Advantage * count;
        if (isTooHard || isTooEasyForRandomTaps)
            return false;

        _thinking = thinking;
        _random = random;
        _count = count;
        return true;
    }

private:
    const std::string& _levelName;
    LevelConfig _config;
    unsigned _threads;
    double _thinking = 0, _random = 0;  // sums of the win rates of all deals, in percent
    int _count = 0;
};

// Searches for seeds that are as hard with Mom's Gift, a bonus for wins in a row, as the level is without it. Each run tries new random
// seeds.
std::vector<BotOutputData> BotSimulatorManager::RunBotsWithMomsGift(const std::string& levelName, const LevelConfig& config,
                                                                    const BotSettings& settings, int wanted, unsigned threads) {
    auto& level = config.LevelSettings;
    int cards = level.GetMomsGiftIdealDeckSize();
    BroughtGift gift{config.MomsGiftLevelStarter.value().CurrentValue, config.LevelLiveEvents.EnabledSuperCopter};
    Simulation simulation{levelName, level, settings, gift};
    // A seed of its own for each gift, so that the result can be repeated.
    FreeRandom random(static_cast<uint64_t>(gift.momGiftLevel) * 2 + gift.superCopterEnabled);
    std::vector<int64_t> seeds(static_cast<size_t>(std::max(0, settings.seedCount)));
    FairDeals deals(levelName, config, threads);

    std::vector<BotOutputData> outputs;
    int runsInVain = 0;
    for (int run = 0; run < MaxRuns && runsInVain < MaxFailedRuns && static_cast<int>(outputs.size()) < wanted; ++run) {
        for (auto& seed : seeds)
            seed = static_cast<int64_t>(random.Next() >> 1);
        auto found = FindFirst(simulation, seeds, cards, threads);
        if (!found) {
            ++runsInVain;
            continue;
        }

        bool isFair = deals.Add(found->Seed);
        if (!isFair)
            continue;
        LogInfo("Found MomsGift seed earlier...");
        outputs.push_back({.Seed = found->Seed,
                           .IdealDeckSize = found->OnlyDeckNextCard,
                           .TotalActions = found->TotalMoves,
                           .TotalStreaks = found->TotalStreaks});
    }
    return outputs;
}
