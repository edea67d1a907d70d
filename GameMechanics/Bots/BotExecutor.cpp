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

void BotExecutor::ExecuteUserAction(BaseUserAction& action) {
    if (!_run.Execute(action, *this, *_solitaireEngine))
        return;

    auto* streak = dynamic_cast<StreakAction*>(&action);
    if (streak && streak->WasCompleted())
        ++_currentRunStats.TotalStreaks;

    auto* draw = action.AsStockAction();
    if (draw && draw->IsAutoCreated)
        EnsureStock();
}

// Refills the stock when it is empty. The solver counts how many cards it needs, so the stock must never run out.
void BotExecutor::EnsureStock() {
    if (_solitaireEngine->StockController.IsStockEmpty())
        _solitaireEngine->StockController.GenerateCardsToStock(RefillSize, CardsSource::Initial, /*randomize=*/false, /*addOnEnd=*/true);
}

BotExecutor::ActionStack BotExecutor::CreateActionStack() {
    return {{}, {}, _currentRunStats, _solitaireEngine->GetMark(), _solitaireEngine->StockController.CardCount(), 0};
}

void BotExecutor::AddStockCard() {
    if (_botInput.IsBacktracking())
        _actionStack.push_back(CreateActionStack());
    ++_currentRunStats.TotalMoves;  // before the draw: if every draw throws, the game must still end at MaxMoves
    ++_currentRunStats.GetNextCard;

    EnsureStock();
    auto& stock = _solitaireEngine->StockController;
    if (stock.GetStockCards().back()->SettingsInfo.CardSource == CardSource::Deck)
        ++_currentRunStats.OnlyDeckNextCard;
    ExecuteUserAction(_solitaireEngine->Make<StockAction>(false));
}

void BotExecutor::PlayCard(ActionStack* position, const BestMove& best) {
    if (_botInput.IsBacktracking()) {
        if (!position) {  // not one to which the search has gone back
            _actionStack.push_back(CreateActionStack());
            position = &_actionStack.back();
            for (auto* action : best.alternatives)
                position->AvailableActions.push_back(action->BaseCard.Id);
            position->OtherActions = position->AvailableActions;
        }
        position->card = best.action->BaseCard.Id;
        position->OtherActions.Remove(position->card);
    }

    ++_currentRunStats.TotalMoves;
    ExecuteUserAction(*best.action);
}

BestMove BotExecutor::GetNextCardAction(const ActionStack* resumed) {
    auto& actions = _availableBaseCardActions;
    BestMove::GetAvailableActions(*_solitaireEngine, actions);
    if (resumed) {
        auto keepOnly = [&](const List<int32_t>& ids) {
            for (size_t i = actions.size(); i-- > 0;)
                if (!ids.Contains(actions[i]->BaseCard.Id))
                    actions.erase(actions.begin() + i);
        };

        keepOnly(resumed->AvailableActions);
        if (actions.size() != resumed->AvailableActions.size()) {
            LogError(
                Compose("Available not the same! for index ", resumed - _actionStack.data(), "(", _levelName, ") seedId = ", _config.Seed));
            _failed = true;
        }
        keepOnly(resumed->OtherActions);
    }

    return _botInput.IsRandomAlgorithm() ? BestMove::GetRandomCardAction(*_solitaireEngine, actions)
                                         : BestMove::GetBestCardAction(*_solitaireEngine, actions);
}

void BotExecutor::FinishCurrentStack(LevelCurrentState result) {
    _currentRunStats.Status = result;
    if (result != LevelCurrentState::Won)
        return;

    _allBots.push_back(_currentRunStats);
    bool isBestRun = _currentRunStats.OnlyDeckNextCard < _currentTopIdealSize;
    if (!isBestRun)
        return;

    _currentTopIdealSize = _currentRunStats.OnlyDeckNextCard;
    _bestLine.clear();
    for (auto& position : _actionStack)
        _bestLine.push_back(position.card);
}

// Undoes one move and returns to the position before it. Destroys everything that was created since, including
// cards that were added to an empty stock.
void BotExecutor::StepBack(const ActionStack& position) {
    auto& engine = *_solitaireEngine;
    if (auto* undo = engine.UndoLogicController.RemoveLastAction())
        ExecuteUserAction(*undo);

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
            break;  // the first card of the level can't be undone, and has no alternative

        StepBack(position);
        if (position.BotRunStatistics.OnlyDeckNextCard < _currentTopIdealSize && !position.OtherActions.empty()) {
            _currentRunStats = position.BotRunStatistics;
            _currentRunStats.Id = ++_idIncrement;
            return &position;
        }
        _actionStack.pop_back();
    }
    return nullptr;
}

// Returns true if a game that isn't over yet shouldn't be continued.
bool BotExecutor::ShouldStop() {
    if (_botInput.IsRandomAlgorithm()) {
        if (_currentRunStats.OnlyDeckNextCard > _botInput.maxTopIdealDeckSize)
            return true;
        if (_minLock && _currentRunStats.OnlyDeckNextCard > _minLock->NumCards()) {
            _minCardsBreak = true;
            return true;
        }
    }
    if (_minLock && _minLock->StatsMainHolder && _minLock->StatsMainHolder->Interrupted) {
        _interrupted = true;
        return true;
    }
    return false;
}

void BotExecutor::PlayAll() {
    while (!_failed && !_currentRunStats.IsFaulted && static_cast<int>(_allBots.size()) <= _botInput.maxBranches) {
        ++_positions;
        if (_currentRunStats.TotalMoves > MaxMoves) {
            _currentRunStats.IsFaulted = true;
            return;
        }

        ActionStack* resumed = nullptr;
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
        if (!hasFoundMove) {
            best = {};
            if (resumed)
                _actionStack.pop_back();  // AddStockCard() adds an entry for the draw
        }
        if (best.action)
            PlayCard(resumed, best);
        else
            AddStockCard();
    }
}

void BotExecutor::Run() {
    bool hasPlayed = Guard(_name, [&] { PlayAll(); });
    if (!hasPlayed)
        _failed = true;
    if (_failed || _interrupted || _minCardsBreak)
        _allBots.clear();

    std::stable_sort(_allBots.begin(), _allBots.end());
    double percentile = _botInput.BotOutput == BotOutput::Percentile ? _botInput.percentile : 0;
    if (auto* candidate = GetEntry(_allBots, percentile))
        _candidateStats = {*candidate};
}
