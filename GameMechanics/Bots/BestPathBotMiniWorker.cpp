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

void BestPathBotMiniWorker::ExecuteAllActions(const Steps& steps) {
    AddStockCard();
    for (int32_t step : steps) {
        if (step == NextCard)
            AddStockCard();
        else
            ExecuteUserAction(*_solitaireEngine.TableController.GetElement(step).AsCard()->CreateAction());
    }
}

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

int BestPathBotMiniWorker::GetSimulationValue() const {
    return _currentRunStats.OnlyDeckNextCard + 2 * static_cast<int>(_solitaireEngine.TableController.GetTableCards().size());
}

// Refills the stock when it is empty. The bot counts how many cards it needs, so the stock must never run out.
void BestPathBotMiniWorker::AddStockCard() {
    auto& stock = _solitaireEngine.StockController;
    if (stock.IsStockEmpty())
        stock.GenerateCardsToStock(RefillSize, CardsSource::Initial, /*randomize=*/false, /*addOnEnd=*/true);

    ++_currentRunStats.TotalMoves;
    ++_currentRunStats.GetNextCard;
    if (stock.GetStockCards().back()->SettingsInfo.CardSource == CardSource::Deck)
        ++_currentRunStats.OnlyDeckNextCard;

    ExecuteUserAction(_solitaireEngine.Make<StockAction>(false));
}

// Also called for every follow-up move, which counts as a move, too.
void BestPathBotMiniWorker::ExecuteUserAction(BaseUserAction& action) {
    if (!_run.Execute(action, *this, _solitaireEngine))
        return;

    auto* streak = dynamic_cast<StreakAction*>(&action);
    if (streak && streak->WasCompleted())
        ++_currentRunStats.TotalStreaks;

    auto* draw = action.AsStockAction();
    if (draw && draw->IsAutoCreated && _solitaireEngine.StockController.IsStockEmpty())
        _solitaireEngine.StockController.GenerateCardsToStock(RefillSize, CardsSource::Initial, /*randomize=*/false, /*addOnEnd=*/true);
    else
        ++_currentRunStats.TotalMoves;
}
