#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCardAction.h"

#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/SolitaireEngine.h"

void PowerUpDeckCardAction::ExecuteLogic(SolitaireEngine& engine) {
    _canPlay = CanPlay(engine);
    if (!_canPlay)
        return;
    engine.WastePileController.RemoveCardFromWaste(DeckCard);
    BaseCard.Marked = true;
}

// Also counts a power-up that couldn't take the card.
void PowerUpDeckCardAction::OnExecutedLogic(SolitaireEngine& engine) { LogCurrency(engine, 1); }

void PowerUpDeckCardAction::LogCurrency(SolitaireEngine& engine, int32_t amount) const {
    auto payment = DeckCard.IsFromUnlimited ? LevelPayment::Unlimited : LevelPayment::Owned;
    engine.Rule<LevelStatsController>().LogCurrency(DeckCard.GetMyMappingBaseRewardType(), amount, payment);
}

void PowerUpDeckCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_canPlay)
        return;
    BaseCardAction::FindAutoCompletedActions(engine);
    AddFollowUps(engine);
}

BaseUndoAction* PowerUpDeckCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<PowerUpDeckCardUndo>(*this); }

void PowerUpDeckCardAction::Undo(SolitaireEngine& engine) {
    engine.WastePileController.AddCardToWaste(DeckCard);
    BaseCard.Unmark();
    BaseCard.IgnoreEffectUpdate = false;
}
