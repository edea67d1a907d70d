#include "Measure.h"

#include "GameMechanics/Bots/BotExecutor.h"
#include "GameMechanics/UserActions/StockAction.h"

#include <thread>

namespace {
constexpr int CarelessGames = 5;

struct Game {
    bool isWon = false;
    int draws = 0;
};

// Plays to the end of the level or of its deck.
Game Play(const LevelSettingsInput& level, int64_t seed, uint64_t freeSeed, BestMove (*choose)(SolitaireEngine&, const CardActions&)) {
    LevelSurroundings surroundings;
    LevelConfig config;
    config.LevelSettings = level;
    config.Seed = seed;
    SolitaireEngine engine(surroundings, FreeRandom(freeSeed));
    engine.Initialize(config);
    LogicExecutor executor(engine);
    Game game;
    while (engine.GetEndResult().LevelCurrentState == LevelCurrentState::Continue) {
        CardActions actions;
        if (game.draws > 0)
            BestMove::GetAvailableActions(engine, actions);
        if (auto move = choose(engine, actions); move.action) {
            executor.ExecuteUserAction(*move.action);
        } else {
            if (engine.StockController.IsStockEmpty())
                return game;
            executor.ExecuteUserAction(engine.Make<StockAction>(false));
            ++game.draws;
        }
    }
    game.isWon = engine.GetEndResult().LevelCurrentState == LevelCurrentState::Won;
    return game;
}

Measured Measure(const LevelSettingsInput& level, const std::string& name, int64_t seed) {
    BotInput input;
    input.maxBranches = 150;
    BotExecutor bot;
    bot.SetFreeSeed(1);
    bot.Initialize(seed, name, level, input, LevelDifficulty::Regular, 0, nullptr);
    bot.Run();
    Measured measured;
    measured.solver.Seed = seed;
    if (!bot.CandidateStats().empty()) {
        auto& best = bot.CandidateStats().front();
        measured.solver.IdealDeckSize = best.OnlyDeckNextCard;
        measured.solver.TotalActions = best.TotalMoves;
        measured.solver.TotalStreaks = best.TotalStreaks;
        measured.solver.TotalBranches = static_cast<int32_t>(bot.AllStats().size());
        measured.line = bot.BestLine();
    }
    measured.greedyDraws = Play(level, seed, 1, BestMove::GetBestCardAction).draws;
    for (uint64_t game = 1; game <= CarelessGames; ++game)
        measured.carelessDraws = std::max(measured.carelessDraws, Play(level, seed, game, BestMove::GetRandomCardAction).draws);
    return measured;
}
}  // namespace

std::vector<Measured> MeasureSeeds(const LevelSettingsInput& level, const std::string& name, int seeds, unsigned threads) {
    std::vector<Measured> all(static_cast<size_t>(seeds));
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < threads; ++i)
        workers.emplace_back([&] {
            for (size_t index; (index = next++) < all.size();)
                all[index] = Measure(level, name, static_cast<int64_t>(index) + 1);
        });
    workers.clear();
    return all;
}

int GreedyWins(const LevelSettingsInput& level) {
    int wins = 0;
    for (auto& output : level.Seeds.botOutputs)
        wins += Play(level, output.Seed, 1, BestMove::GetBestCardAction).isWon;
    return wins * 100 / static_cast<int>(level.Seeds.botOutputs.size());
}
