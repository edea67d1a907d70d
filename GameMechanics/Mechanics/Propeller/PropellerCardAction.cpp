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

    // First add the moves of the effects on this card, which may deal new cards. Then the base class adds those of everything else on the
    // table, for example the scrolling of a tall table.
    for (auto* effect : BaseCard.GetEffects())
        effect->AddAutoActions(*this, AutoCompleteActions);
    BaseCardAction::FindAutoCompletedActions(engine);
    for (auto* action : AutoCompleteActions) {
        action->Parent = this;
        action->VisualDelay += VisualDelay;  // if this move is shown later, so are its follow-up moves
    }

    // Despite its name, BlockingCards has the elements that this card had covered. If the copter finds no card to take, its move starts
    // those that act by themselves, for example a fan.
    auto& uncoveredElements = BlockingCards;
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
