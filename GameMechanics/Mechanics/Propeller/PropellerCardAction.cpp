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

// A copter starts from the card and takes another one. Does nothing if the card had already left the table.
void PropellerCardAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (!_hasStarted)
        return;

    // The engine doesn't ask the effects on this card for follow-up moves, because the card acts by itself. Ask them here, before
    // everything else. An effect may deal new cards, and the move that scrolls a tall table, which is added next, must run after that.
    for (auto* effect : BaseCard.GetEffects())
        effect->AddAutoActions(*this, AutoCompleteActions);
    BaseCardAction::FindAutoCompletedActions(engine);
    for (auto* action : AutoCompleteActions) {  // they are in the list already, but may still lack their parent and delay
        action->Parent = this;
        action->VisualDelay += VisualDelay;
    }

    auto& uncoveredElements = BlockingCards;  // the copter's move starts those that act by themselves, for example a fan
    auto& copter =
        engine.Make<PropellerAction>(PropellerAction::Order{.IsSuperCopter = IsZeppelin,
                                                            .PropellerSkin = IsZeppelin ? PropellerSkin::Zeppelin : PropellerSkin::Balloon,
                                                            .CardOwner = &BaseCard,
                                                            .Uncovered = uncoveredElements});
    copter.VisualDelay = VisualDelay;
    AddAutoCompleteAction(copter);
}

BaseUndoAction* PropellerCardAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<PropellerCardUndoAction>(*this); }

void PropellerCardUndoAction::ExecuteLogic(SolitaireEngine& engine) { engine.ReturnElementToTable(Step.BaseCard, Step.BlockingCards); }
