#include "Measure.h"

#include "GameMechanics/Bots/BotExecutor.h"
#include "GameMechanics/Bots/WinRateBotExecutor.h"
#include "Utility/Parallel.h"

#include <algorithm>
#include <climits>

namespace {
bool IsOfDeck(const Card* card) { return card->SettingsInfo.CardSource == CardSource::Deck; }

struct Game {
    int drawsToWin;  // of the level's own cards: those that it gives during play need no place in its deck
    WinRateBotExecutor::Course course;
};

Game Play(LevelConfig config, const BotInput& input, uint64_t freeSeed, WinRateBotType player) {
    LevelSurroundings surroundings;
    surroundings.PropellerHelper = input.PropellerHelper;
    SolitaireEngine engine(surroundings, FreeRandom(freeSeed));
    engine.Initialize(config);
    auto countDeck = [&] {
        auto& stock = engine.StockController.GetStockCards();
        return static_cast<int>(std::count_if(stock.begin(), stock.end(), IsOfDeck));
    };
    int deck = countDeck();
    WinRateBotExecutor bot(engine, player);
    bot.Run();
    return {bot.Won ? deck - countDeck() : INT_MAX, bot.course};
}

Measured Measure(LevelConfig config, const std::string& name, const BotInput& input, int64_t seed, int plannedGames) {
    BotExecutor bot;
    bot.SetFreeSeed(1);
    bot.Initialize(seed, name, config.LevelSettings, input, config.LevelJourneySettings.UserDifficulty, 0, nullptr);
    bot.Run();
    Measured measured;
    measured.solver.Seed = config.Seed = seed;
    if (bot.CandidateStats().empty())
        return measured;
    auto& best = bot.CandidateStats().front();
    measured.solver.IdealDeckSize = best.OnlyDeckNextCard;
    measured.solver.TotalActions = best.TotalMoves;
    measured.solver.TotalStreaks = best.TotalStreaks;
    measured.solver.TotalBranches = static_cast<int32_t>(bot.AllStats().size());
    measured.line = bot.BestLine();
    for (int game = 0; game < plannedGames; ++game) {
        auto freeSeed = static_cast<uint64_t>(game);
        auto thinking = Play(config, input, freeSeed, WinRateBotType::Thinking);
        measured.thinkingDraws.push_back(thinking.drawsToWin);
        measured.tappingDraws.push_back(Play(config, input, freeSeed, WinRateBotType::Random).drawsToWin);
        measured.choices += static_cast<double>(thinking.course.choices) / plannedGames;
        measured.idleDrawsInRow = std::max(measured.idleDrawsInRow, thinking.course.idleDrawsInRow);
    }
    return measured;
}
}  // namespace

std::vector<Measured> MeasureSeeds(const LevelConfig& level, const std::string& name, const BotInput& input, int seeds, int plannedGames,
                                   unsigned threads) {
    std::vector<Measured> all(static_cast<size_t>(seeds));
    InParallel(
        all.size(), [&](size_t i) { all[i] = Measure(level, name, input, static_cast<int64_t>(i) + 1, plannedGames); }, threads);
    return all;
}
