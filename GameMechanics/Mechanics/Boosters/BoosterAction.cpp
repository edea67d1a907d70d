#include "GameMechanics/Mechanics/Boosters/BoosterAction.h"

#include "GameMechanics/Mechanics/Boosters/Booster.h"
#include "GameMechanics/Mechanics/Boosters/BoosterLogicController.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/StockAction.h"

void BoosterAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!Booster::Get(BoosterType).CanBeUsedOn(TargetCard))
        return;
    Apply(engine);
    _canPlay = true;
}

// Uses up the booster. Takes a free one if this level has one, otherwise one that the player owns.
void BoosterAction::OnExecutedLogic(SolitaireEngine& engine) {
    // The statistics count every attempt as the use of an owned booster, even a free or a vain one.
    engine.Rule<LevelStatsController>().LogCurrency(BoosterType, 1, LevelPayment::Owned);
    if (!_canPlay)
        return;

    auto& boosters = engine.Rule<BoosterLogicController>();
    WasFree = boosters.HasFree(BoosterType);
    if (WasFree)
        boosters.OnPlay(BoosterType);
    else
        engine.Context.SpendBooster(BoosterType);
}

void BoosterAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_canPlay)
        return;
    BaseUserAction::FindAutoCompletedActions(engine);
    AddFollowUps(engine);
    StockAction::AddIfWasteIsEmpty(engine, *this);
}

// Lets the booster take a card off the table.
BaseUserAction& BoosterAction::AddRemovalMove(SolitaireEngine& engine, Card& card, ::PlaceCardTarget target, float visualDelay) {
    auto& play = engine.Make<PlayRegularCardAction>(card);
    play.PlaceCardTarget = target;
    play.SetForced(ForceActionSource::Booster);
    play.VisualDelay = visualDelay;
    play.DelayScroll = 2;  // seconds for which a tall table or a belt waits, so that the player sees the card leave
    play.ForceAction = this;
    AddAutoCompleteAction(play);
    return play;
}

void BoosterUndoAction::OnExecutedLogic(SolitaireEngine& engine) {
    engine.Rule<LevelStatsController>().LogCurrency(OwnerAction.BoosterType, -1, LevelPayment::Owned);
    if (OwnerAction.WasFree)
        engine.Rule<BoosterLogicController>().OnUndo(OwnerAction.BoosterType);
    else
        engine.Context.ReturnBooster(OwnerAction.BoosterType);
}

void BuyBoosterAction::ExecuteLogic(SolitaireEngine& engine) {
    engine.Rule<LevelStatsController>().LogCurrency(BoosterType, 1, LevelPayment::Coins);
}

BaseUndoAction* BuyBoosterAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<BuyBoosterUndoAction>(*this); }

void BuyBoosterUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    engine.Context.RefundBoughtBooster(Step.BoosterType, Step.Price);
    engine.Rule<LevelStatsController>().LogCurrency(Step.BoosterType, -1, LevelPayment::Coins);
}
