#include "GameMechanics/Mechanics/Scroll/ScrollLevelAction.h"

void ScrollLevelAction::ExecuteLogic(SolitaireEngine&) {
    Effect.CalculateOffset();
    _knownBefore = Effect.IncludeNewCards();
}

BaseUndoAction* ScrollLevelAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<ScrollUndoAction>(*this); }

void ScrollUndoAction::ExecuteLogic(SolitaireEngine&) { Step.Effect.ForgetCardsSince(Step._knownBefore); }
