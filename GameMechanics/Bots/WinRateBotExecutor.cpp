#include "GameMechanics/Bots/WinRateBotExecutor.h"

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/StockAction.h"

#include <algorithm>

namespace {
constexpr int MostMoves = 300;  // a move that changes nothing could be chosen for ever
}  // namespace

void WinRateBotExecutor::Run() {
    auto& engine = _solitaireEngine;
    LogicExecutor executor(engine);
    auto state = [&] { return engine.GetEndResult().LevelCurrentState; };
    int run = 0, idleDraws = 0;
    while (course.taps + course.draws < MostMoves && state() == LevelCurrentState::Continue) {
        if (!engine.WastePileController.MovedInitialCard)
            _availableBaseCardActions.clear();
        else
            BestMove::GetAvailableActions(engine, _availableBaseCardActions);
        if (auto* card = GetBestCardAction()) {
            course.choices += _availableBaseCardActions.size() > 1;
            ++course.taps;
            course.longestRun = std::max(course.longestRun, ++run);
            idleDraws = 0;
            executor.ExecuteUserAction(*card);
            for (auto* next : card->AutoCompleteActions)
                course.draws += next->AsStockAction() != nullptr;  // it had used up the last waste card
            continue;
        }
        if (course.draws > 0 && run == 0) {
            ++course.idleDraws;
            course.idleDrawsInRow = std::max(course.idleDrawsInRow, ++idleDraws);
        }
        if (engine.StockController.IsStockEmpty())
            break;
        run = 0;
        ++course.draws;
        executor.ExecuteUserAction(engine.Make<StockAction>(false));
    }
    Won = state() == LevelCurrentState::Won;
}

BaseCardAction* WinRateBotExecutor::GetBestCardAction() {
    bool plans = _type == WinRateBotType::Thinking || _type == WinRateBotType::Slipping;
    bool slips = plans && course.taps % slipsEvery == slipsEvery - 1;
    auto choose = BestMove::GetBestCardAction;
    if (_type == WinRateBotType::Random || slips)
        choose = BestMove::GetRandomCardAction;
    else if (_type == WinRateBotType::PropellerLike)
        choose = BestMove::GetPropellerLikeCardAction;
    else if (plans)
        choose = BestMove::GetPlannedCardAction;
    return choose(_solitaireEngine, _availableBaseCardActions).action;
}
