#include "GameMechanics/Mechanics/Scarf/ScarfCardAction.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Scarf/ScarfCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"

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
