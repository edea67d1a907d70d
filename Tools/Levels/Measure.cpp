#include "Measure.h"

#include "GameMechanics/Bots/BotExecutor.h"
#include "GameMechanics/Bots/WinRateBotExecutor.h"
#include "Utility/Parallel.h"

#include <algorithm>

namespace {
constexpr int CarelessGames = 5;

struct Game {
    bool isWon;
    int draws;  // of the level's own cards: those that it gives during play need no place in its deck
};

bool IsOfDeck(const Card* card) { return card->SettingsInfo.CardSource == CardSource::Deck; }

Game Play(const LevelSettingsInput& level, const BotInput& input, int64_t seed, uint64_t freeSeed, WinRateBotType player) {
    LevelSurroundings surroundings;
    surroundings.PropellerHelper = input.PropellerHelper;
    LevelConfig config;
    config.LevelSettings = level;
    config.LevelStreakSettings = input.StreakSettings;
    config.Seed = seed;
    SolitaireEngine engine(surroundings, FreeRandom(freeSeed));
    engine.Initialize(config);
    auto countDeck = [&] {
        auto& stock = engine.StockController.GetStockCards();
        return static_cast<int>(std::count_if(stock.begin(), stock.end(), IsOfDeck));
    };
    int deck = countDeck();
    WinRateBotExecutor bot(engine, player);
    bot.Run();
    return {bot.Won, deck - countDeck()};
}

int DrawsToWin(const Game& game) { return game.isWon ? game.draws : INT_MAX; }

Measured Measure(const LevelSettingsInput& level, const std::string& name, const BotInput& input, int64_t seed, int plannedGames) {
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
    measured.greedyDraws = Play(level, input, seed, 1, WinRateBotType::Default).draws;
    for (uint64_t game = 1; game <= CarelessGames; ++game)
        measured.carelessDraws = std::max(measured.carelessDraws, Play(level, input, seed, game, WinRateBotType::Random).draws);
    for (int game = 0; game < plannedGames; ++game) {
        measured.thinkingDraws.push_back(DrawsToWin(Play(level, input, seed, static_cast<uint64_t>(game), WinRateBotType::Thinking)));
        measured.tappingDraws.push_back(DrawsToWin(Play(level, input, seed, static_cast<uint64_t>(game), WinRateBotType::Random)));
    }
    return measured;
}
}  // namespace

std::vector<Measured> MeasureSeeds(const LevelSettingsInput& level, const std::string& name, const BotInput& input, int seeds,
                                   int plannedGames, unsigned threads) {
    std::vector<Measured> all(static_cast<size_t>(seeds));
    InParallel(
        all.size(), [&](size_t i) { all[i] = Measure(level, name, input, static_cast<int64_t>(i) + 1, plannedGames); }, threads);
    return all;
}

int GreedyWins(const LevelSettingsInput& level, const BotInput& input) {
    int wins = 0;
    for (auto& output : level.Seeds.botOutputs)
        wins += Play(level, input, output.Seed, 1, WinRateBotType::Default).isWon;
    return wins * 100 / static_cast<int>(level.Seeds.botOutputs.size());
}
