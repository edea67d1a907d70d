#include "GameMechanics/Mechanics/Scarf/ScarfCardAction.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Scarf/ScarfCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"

// A scarf hides the rank of its card. So the card fits if its colour is that of the top card of the waste pile, or if that card is a
// wildcard.
bool ScarfCardAction::CanPlay(SolitaireEngine& engine) const {
    auto* top = engine.WastePileController.GetTopItem();
    if (!top)
        return false;
    if (Forced)
        return true;
    return BaseCard.CanPlay() && ScarfCardEffect.CanPlayOnCard(*top) && !BaseCard.HasActiveEffect(CardEffectType::ScrollHiddenEffect);
}

void ScarfCardAction::ExecuteLogic(SolitaireEngine& engine) {
    _canPlay = CanPlay(engine);
    if (_canPlay)
        BaseCard.Marked = true;  // the card is still on the table while other follow-up moves choose their targets
}

void ScarfCardAction::OnExecutedLogic(SolitaireEngine& engine) {
    if (_canPlay)
        BaseCardAction::OnExecutedLogic(engine);
}

// The player has tapped a card with a scarf. If its colour fits (_canPlay), a follow-up move plays the card. This move is forced, because
// the rank under the scarf needn't fit.
void ScarfCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_canPlay)
        return;
    BaseCardAction::FindAutoCompletedActions(engine);

    auto& play = engine.Make<PlayRegularCardAction>(BaseCard);
    play.SetForced(ForceActionSource::Scarf);
    play.Parent = this;
    AutoCompleteActions.push_back(&play);
}

BaseUndoAction* ScarfCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<ScarfCardUndoAction>(*this); }

void ScarfCardUndoAction::ExecuteLogic(SolitaireEngine&) { _scarfCardAction.BaseCard.Marked = false; }
