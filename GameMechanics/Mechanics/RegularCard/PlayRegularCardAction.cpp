#include "GameMechanics/Mechanics/RegularCard/PlayRegularCardAction.h"

#include "GameMechanics/Mechanics/RegularCard/ReturnCardToTable.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

bool PlayRegularCardAction::CanPlay(SolitaireEngine& engine) const {
    return Forced || (BaseCard.CanPlay() && engine.CanMoveCardFromTableToWaste(BaseCard));
}

void PlayRegularCardAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!CanPlay(engine))
        return;
    switch (PlaceCardTarget) {
    case PlaceCardTarget::Pile: BlockingCards = engine.MoveCardFromTableToWaste(BaseCard); break;
    case PlaceCardTarget::Stock: BlockingCards = engine.MoveCardFromTableToStock(BaseCard, true); break;
    default: BlockingCards = engine.RemoveElementFromTable(BaseCard);
    }
    _canPlay = true;
    if (PlaceCardTarget == PlaceCardTarget::Outside && ForceActionSource == ForceActionSource::Fan)
        for (int32_t id : BlockingCards)
            engine.TableController.GetElement(id).IgnoreViewUpdates = true;
    if (!Forced && !IsChildAction() && engine.LevelConfig().LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus) {
        BonusCoins = engine.LevelConfig().LevelWallet.BonusPlayCardCoins;
        engine.CoinsEarned += BonusCoins;
    }
}

void PlayRegularCardAction::OnExecutedLogic(SolitaireEngine& engine) {
    if (!_canPlay)
        return;
    BaseCardAction::OnExecutedLogic(engine);
    if (Forced)
        engine.OnCardForcedRemovedFromTable(BaseCard, *this);
}

void PlayRegularCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_canPlay)
        return;
    engine.AddAutoActions(BaseCard, *this, AutoCompleteActions);
    BaseCardAction::FindAutoCompletedActions(engine);
}

BaseUndoAction* PlayRegularCardAction::GetUndoAction(SolitaireEngine& engine) {
    return &engine.Make<ReturnCardToTable>(BaseCard, BlockingCards, PlaceCardTarget, ForceActionSource, BonusCoins);
}

bool PlayRegularCardAction::ShouldAcquireStockMutex() const {
    return PlaceCardTarget == PlaceCardTarget::Stock || BaseCardAction::ShouldAcquireStockMutex();
}

bool PlayRegularCardAction::ShouldAcquireUndoMutex() const {
    return PlaceCardTarget == PlaceCardTarget::Stock || Forced || BaseCardAction::ShouldAcquireUndoMutex();
}

void PlayRegularCardAction::OnViewEnded(SolitaireEngine& engine) {
    for (int32_t id : BlockingCards)
        if (auto* element = engine.TableController.FindElement(id))
            element->IgnoreViewUpdates = false;
}
