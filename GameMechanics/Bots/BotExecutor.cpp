#include "GameMechanics/Bots/BotExecutor.h"

#include "GameMechanics/Mechanics/Streak/StreakAction.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/StockAction.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <algorithm>

namespace {
constexpr int MaxMoves = 300;
constexpr int RefillSize = 5;
}  // namespace

const BotRunStatistics* GetEntry(const std::vector<BotRunStatistics>& candidates, double percentile) {
    auto index = static_cast<size_t>(static_cast<double>(candidates.size()) * percentile);
    return index < candidates.size() ? &candidates[index] : nullptr;
}

void BotExecutor::Initialize(int64_t seed, std::string levelName, LevelSettingsInput level, const BotInput& input,
                             LevelDifficulty difficulty, int numOfRiggedCards, BotSeedMinLock* seedMinLock) {
    _name = Compose("solver of ", levelName, ", seed ", seed);
    _levelName = std::move(levelName);
    _botInput = input;
    _minLock = seedMinLock;

    _currentRunStats.Id = ++_idIncrement;
    _currentRunStats.Seed = seed;
    _currentRunStats.MomsGiftLevel = input.MomsGiftLevelStarter ? input.MomsGiftLevelStarter->CurrentValue : 0;

    _context.PropellerHelper = input.PropellerHelper;
    _config.LevelSettings = std::move(level);
    _config.Seed = seed;
    _config.LevelJourneySettings.UserDifficulty = difficulty;
    _config.LevelStreakSettings = input.StreakSettings;
    _config.MomsGiftLevelStarter = input.MomsGiftLevelStarter;
    _config.LevelProgressionStats.NumberOfRiggedCards = numOfRiggedCards;
    _config.LevelLiveEvents.EnabledSuperCopter = input.enabledSuperCopter;

    _failed = !Guard(_name, [&] {
        _solitaireEngine.emplace(_context, _free);
        _solitaireEngine->Initialize(_config);
    });

    if (!_failed)
        AddStockCard();
}

// Runs the logic of a move. Its follow-up moves come here, too.
void BotExecutor::ExecuteUserAction(BaseUserAction& action) {
    bool hasRun = _run.Execute(action, *this, *_solitaireEngine);
    if (!hasRun)  // the move had been executed before
        return;

    auto* streak = dynamic_cast<StreakAction*>(&action);
    if (streak && streak->WasCompleted())
        ++_currentRunStats.TotalStreaks;

    // A bot may draw as many cards as it needs, so the stock must never stay empty. AddStockCard() refills it before the bot's own draws.
    // Here the game itself has drawn a card, because the waste pile was empty.
    auto* draw = action.AsStockAction();
    if (draw && draw->IsAutoCreated)
        RefillEmptyStock();
}

// The solver counts how many cards it needs, so the stock must never run out.
void BotExecutor::RefillEmptyStock() {
    if (_solitaireEngine->StockController.IsStockEmpty())
        _solitaireEngine->StockController.GenerateCardsToStock(RefillSize, CardsSource::Initial, /*randomize=*/false, /*addOnEnd=*/true);
}

// Stores the current position, so that the search can come back to it.
BotExecutor::ActionStack& BotExecutor::StorePosition() {
    _actionStack.push_back({{}, {}, _currentRunStats, _solitaireEngine->GetMark(), _solitaireEngine->StockController.CardCount(), 0});
    return _actionStack.back();
}

// Draws a card from the stock. A backtracking search, which undoes moves to try others, stores the position before the draw.
void BotExecutor::AddStockCard() {
    if (_botInput.IsBacktracking())
        StorePosition();
    ++_currentRunStats.TotalMoves;  // before the draw: if every draw throws, the game must still end at MaxMoves
    ++_currentRunStats.GetNextCard;

    RefillEmptyStock();
    auto& stock = _solitaireEngine->StockController;
    if (stock.GetStockCards().back()->SettingsInfo.CardSource == CardSource::Deck)
        ++_currentRunStats.OnlyDeckNextCard;
    ExecuteUserAction(_solitaireEngine->Make<StockAction>(/*isAutoCreated=*/false));
}

// Plays a card. A backtracking search also stores the position before this move, with the other cards that could be played there: after the
// end of the game, it comes back and tries them. If it has just come back, `resumed` is the stored position; otherwise null.
void BotExecutor::PlayCard(ActionStack* resumed, const BestMove& best) {
    if (_botInput.IsBacktracking()) {
        auto* position = resumed;
        if (!position) {
            position = &StorePosition();
            for (auto* action : best.alternatives)
                position->AvailableActions.push_back(action->BaseCard.Id);
            position->OtherActions = position->AvailableActions;
        }
        position->card = best.action->BaseCard.Id;
        position->OtherActions.Remove(position->card);  // the cards that are still to be tried here
    }

    ++_currentRunStats.TotalMoves;
    ExecuteUserAction(*best.action);
}

// Chooses the next card to play. If the search has come back to a stored position, `resumed`, chooses only from the cards that it hasn't
// tried there yet. The action of the result is null if no card can be played.
BestMove BotExecutor::GetNextCardAction(const ActionStack* resumed) {
    auto& actions = _availableBaseCardActions;
    BestMove::GetAvailableActions(*_solitaireEngine, actions);
    if (resumed) {
        auto keepOnly = [&](const List<int32_t>& ids) {
            for (size_t i = actions.size(); i-- > 0;)
                if (!ids.Contains(actions[i]->BaseCard.Id))
                    actions.erase(actions.begin() + i);
        };

        // All cards of the first visit must be playable again. If not, an undo hasn't restored the level.
        keepOnly(resumed->AvailableActions);
        if (actions.size() != resumed->AvailableActions.size()) {
            LogError(
                Compose("Available not the same! for index ", resumed - _actionStack.data(), "(", _levelName, ") seedId = ", _config.Seed));
            _failed = true;
        }
        keepOnly(resumed->OtherActions);  // those that weren't tried yet
    }

    return _botInput.IsRandomAlgorithm() ? BestMove::GetRandomCardAction(*_solitaireEngine, actions)
                                         : BestMove::GetBestCardAction(*_solitaireEngine, actions);
}

// Records the result of a game. If it was won with fewer cards than all games before, also stores its moves.
void BotExecutor::FinishCurrentStack(LevelCurrentState result) {
    _currentRunStats.Status = result;
    if (result != LevelCurrentState::Won)
        return;

    _allBots.push_back(_currentRunStats);
    int32_t drawnCards = _currentRunStats.OnlyDeckNextCard;
    bool isBestRun = drawnCards < _currentTopIdealSize;
    if (!isBestRun)
        return;

    _currentTopIdealSize = drawnCards;
    _bestLine.clear();
    for (auto& position : _actionStack)
        _bestLine.push_back(position.card);
}

// Undoes one move and returns to the position before it. Destroys everything that was created since.
void BotExecutor::StepBack(const ActionStack& position) {
    auto& engine = *_solitaireEngine;
    if (auto* undo = engine.UndoLogicController.RemoveLastAction())
        ExecuteUserAction(*undo);

    // RefillEmptyStock() isn't part of a move, so the undo has left its cards in the stock, below those that it has put back.
    int addedCards = engine.StockController.CardCount() - position.stockCards;
    if (addedCards > 0)
        engine.StockController.RemoveBottomCards(addedCards);
    engine.RestoreMark(position.mark);
}

// Goes back to the newest position with a card that wasn't tried yet, and removes the later positions. Returns null if the search is
// complete.
BotExecutor::ActionStack* BotExecutor::FindNextStack() {
    while (!_actionStack.empty()) {
        auto& position = _actionStack.back();
        if (_actionStack.size() == 1)
            break;  // the position before the first draw, with which every game begins: there is nothing else to try

        StepBack(position);
        int32_t drawnCards = position.BotRunStatistics.OnlyDeckNextCard;
        int32_t fewestCardsSoFar = _currentTopIdealSize;  // of all won games
        if (drawnCards < fewestCardsSoFar && !position.OtherActions.empty()) {
            _currentRunStats = position.BotRunStatistics;
            _currentRunStats.Id = ++_idIncrement;
            return &position;
        }
        _actionStack.pop_back();
    }
    return nullptr;
}

// Returns true if a game that isn't over yet shouldn't be continued: a random game that has drawn too many cards, or any game after the
// whole simulation was stopped.
bool BotExecutor::ShouldStop() {
    if (_botInput.IsRandomAlgorithm()) {
        int32_t drawnCards = _currentRunStats.OnlyDeckNextCard;
        if (drawnCards > _botInput.maxTopIdealDeckSize)
            return true;
        if (_minLock && drawnCards > _minLock->NumCards())  // another game with this seed was won with fewer cards
            return true;
    }
    auto* simulation = _minLock ? _minLock->StatsMainHolder : nullptr;
    if (simulation && simulation->Interrupted) {
        _interrupted = true;
        return true;
    }
    return false;
}

// Plays a single random game, or searches for the best one. The search stores the position before each move in _actionStack. At the end of
// a game, it goes back to the last position where another card could be played, and continues from there.
void BotExecutor::PlayAll() {
    // _allBots has all won games. _failed is set after an error, and IsFaulted if a game has too many moves.
    while (!_failed && !_currentRunStats.IsFaulted && static_cast<int>(_allBots.size()) <= _botInput.maxBranches) {
        ++_positions;
        if (_currentRunStats.TotalMoves > MaxMoves) {
            _currentRunStats.IsFaulted = true;
            return;
        }

        ActionStack* resumed = nullptr;  // the position to which the search has just gone back: the last entry of _actionStack
        auto state = _solitaireEngine->GetEndResult().LevelCurrentState;
        if (state == LevelCurrentState::Continue) {
            if (ShouldStop())
                return;
        } else {
            FinishCurrentStack(state);
            if (_botInput.IsRandomAlgorithm())
                return;
            resumed = FindNextStack();
            if (!resumed)
                return;
        }

        BestMove best;
        bool hasFoundMove = Guard(_name, [&] { best = GetNextCardAction(resumed); });
        if (!hasFoundMove) {  // an error: draw a card instead
            best = {};
            if (resumed)
                _actionStack.pop_back();  // AddStockCard() stores this position again
        }
        if (best.action)
            PlayCard(resumed, best);
        else
            AddStockCard();
    }
}

// Plays the level and proposes one of the won games as the result: the best one, or the one at the percentile in the settings. Proposes
// none if the search wasn't completed, because it may have missed better games.
void BotExecutor::Run() {
    bool hasPlayed = Guard(_name, [&] { PlayAll(); });
    if (!hasPlayed)
        _failed = true;
    bool isComplete = !_failed && !_interrupted;
    if (!isComplete)
        _allBots.clear();

    std::stable_sort(_allBots.begin(), _allBots.end());  // the game with the fewest cards first
    double percentile = _botInput.BotOutput == BotOutput::Percentile ? _botInput.percentile : 0;
    if (auto* candidate = GetEntry(_allBots, percentile))
        _candidateStats = {*candidate};
}
