#include "GameMechanics/UserActions/StockAction.h"

#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/ReturnCardToStock.h"

// Some moves use up the top card of the waste pile. If it was the last one, a new card is drawn, because the next card of the table must
// fit one.
StockAction* StockAction::AddIfWasteIsEmpty(SolitaireEngine& engine, BaseUserAction& owner) {
    if (!engine.WastePileController.IsEmpty() || engine.StockController.IsStockEmpty())
        return nullptr;
    auto& draw = engine.Make<StockAction>(/*isAutoCreated=*/true);
    draw.Parent = &owner;
    owner.AutoCompleteActions.push_back(&draw);
    return &draw;
}

void StockAction::ExecuteLogic(SolitaireEngine& engine) {
    IsInitialCard = !engine.WastePileController.MovedInitialCard;
    if (!engine.OnlyLogic)
        MissedCards = engine.GetMissedCards();
}

void StockAction::OnExecutedLogic(SolitaireEngine& engine) {
    // Tell the elements before the card moves: counters on the table must still see the old top card of the waste pile.
    if (!IsInitialCard)
        engine.OnUserAction(*this);
    WasteCardResult = engine.MoveCardFromStockToWaste(IsInitialCard);
    if (!engine.OnlyLogic)
        engine.Rule<LevelStatsController>().OnStockAction(*this);
}

void StockAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!IsInitialCard)
        BaseUserAction::FindAutoCompletedActions(engine);
}

BaseUndoAction* StockAction::GetUndoAction(SolitaireEngine& engine) {
    return &engine.Make<ReturnCardToStock>(*WasteCardResult.BaseCard, WasteCardResult.IsRankDealt, IsAutoCreated);
}
