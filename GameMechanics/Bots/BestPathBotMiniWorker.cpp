#include "GameMechanics/Bots/BestPathBotMiniWorker.h"

#include "GameMechanics/Bots/BestMove.h"
#include "GameMechanics/Mechanics/Streak/StreakAction.h"
#include "GameMechanics/UserActions/StockAction.h"

namespace {
constexpr int RefillSize = 5;
}

BestPathBotMiniWorker::BestPathBotMiniWorker(int64_t seed, const LevelSettingsInput& level, const BotInput& input)
    : _solitaireEngine(_context, FreeRandom(1)) {  // a fixed seed: the same random choices for every line
    _currentRunStats.Seed = seed;
    _currentRunStats.MomsGiftLevel = input.MomsGiftLevelStarter ? input.MomsGiftLevelStarter->CurrentValue : 0;

    _context.PropellerHelper = input.PropellerHelper;
    _config.LevelSettings = level;
    _config.Seed = seed;
    _config.LevelJourneySettings.UserDifficulty = LevelDifficulty::Regular;
    _config.MomsGiftLevelStarter = input.MomsGiftLevelStarter;
    _config.LevelStreakSettings = input.StreakSettings;

    _solitaireEngine.Initialize(_config);
}

// Draws the first card of the level and plays the steps. Each step is the id of a card, or NextCard for a draw.
void BestPathBotMiniWorker::ExecuteAllActions(const Steps& steps) {
    AddStockCard();
    for (int32_t step : steps) {
        if (step == NextCard)
            AddStockCard();
        else
            ExecuteUserAction(*_solitaireEngine.TableController.GetElement(step).AsCard()->CreateAction());
    }
}

// Returns the ids of all cards that can be played now. If there are none, the only possible step is a draw.
BestPathBotMiniWorker::Steps BestPathBotMiniWorker::AvailableActions() {
    CardActions actions;
    BestMove::GetAvailableActions(_solitaireEngine, actions);

    Steps steps;
    for (auto* action : actions)
        steps.push_back(action->BaseCard.Id);
    if (steps.empty())
        steps.push_back(NextCard);
    return steps;
}

// Estimates how promising the game is: the fewer cards were drawn and the fewer are left on the table, the better.
int BestPathBotMiniWorker::GetSimulationValue() const {
    return _currentRunStats.OnlyDeckNextCard + 2 * static_cast<int>(_solitaireEngine.TableController.GetTableCards().size());
}

// Draws a card from the stock, after refilling the stock if it is empty. The bot counts how many cards it needs, so the stock must never
// run out.
void BestPathBotMiniWorker::AddStockCard() {
    auto& stock = _solitaireEngine.StockController;
    if (stock.IsStockEmpty())
        stock.GenerateCardsToStock(RefillSize, CardsSource::Initial, /*randomize=*/false, /*addOnEnd=*/true);

    ++_currentRunStats.TotalMoves;
    ++_currentRunStats.GetNextCard;
    // Cards of the deck and refilled ones. Cards that were won during play, for example by a streak, have another source.
    if (stock.GetStockCards().back()->SettingsInfo.CardSource == CardSource::Deck)
        ++_currentRunStats.OnlyDeckNextCard;

    ExecuteUserAction(_solitaireEngine.Make<StockAction>(/*isAutoCreated=*/false));
}

// Runs the logic of a move, and counts the move. Follow-up moves come here, too. One of them may draw a card, if the move has used up the
// last card of the waste pile.
void BestPathBotMiniWorker::ExecuteUserAction(BaseUserAction& action) {
    bool hasRun = _run.Execute(action, *this, _solitaireEngine);
    if (!hasRun)  // the move had been executed before
        return;

    auto* streak = dynamic_cast<StreakAction*>(&action);
    if (streak && streak->WasCompleted())
        ++_currentRunStats.TotalStreaks;

    // The stock must never run out, so refill it if an automatic draw has emptied it. Keep TotalMoves as it is, although it leaves out just
    // these draws: the number is saved in the level files.
    auto* draw = action.AsStockAction();
    if (draw && draw->IsAutoCreated && _solitaireEngine.StockController.IsStockEmpty())
        _solitaireEngine.StockController.GenerateCardsToStock(RefillSize, CardsSource::Initial, /*randomize=*/false, /*addOnEnd=*/true);
    else
        ++_currentRunStats.TotalMoves;
}
