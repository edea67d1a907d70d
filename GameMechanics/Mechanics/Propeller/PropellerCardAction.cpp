#include "GameMechanics/Mechanics/Propeller/PropellerCardAction.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Mechanics/Propeller/PropellerAction.h"
#include "GameMechanics/SolitaireEngine.h"

void PropellerCardAction::ExecuteLogic(SolitaireEngine& engine) {
    // The card may have left the table already, because two moves can both find it open.
    if (!BaseCard.InTable())
        return;
    _hasStarted = true;
    _isReleased = !engine.TableController.FindCard(BaseCard.Id);
    BlockingCards = engine.RemoveElementFromTable(BaseCard);
}

void PropellerCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_hasStarted)
        return;

    // Ask the effects for follow-up moves here, because the engine doesn't do so for cards that act by themselves. Ask them first, so
    // that a tall table scrolls after they have dealt their cards.
    for (auto* effect : BaseCard.GetEffects())
        effect->AddAutoActions(*this, AutoCompleteActions);
    BaseCardAction::FindAutoCompletedActions(engine);
    for (auto* action : AutoCompleteActions) {
        action->Parent = this;
        action->VisualDelay += VisualDelay;
    }

    auto& copter =
        engine.Make<PropellerAction>(PropellerAction::Order{.IsSuperCopter = IsZeppelin,
                                                            .PropellerSkin = IsZeppelin ? PropellerSkin::Zeppelin : PropellerSkin::Balloon,
                                                            .CardOwner = &BaseCard,
                                                            .Uncovered = BlockingCards});
    copter.VisualDelay = VisualDelay;
    AddAutoCompleteAction(copter);
}

BaseUndoAction* PropellerCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<PropellerCardUndoAction>(*this); }

void PropellerCardUndoAction::ExecuteLogic(SolitaireEngine& engine) { engine.ReturnElementToTable(Step.BaseCard, Step.BlockingCards); }
