/*
 * Remembers whether the box was still in the table, because a slide that was skipped must not be
 * undone.
 */
#include "GameMechanics/Mechanics/SliderBox/SliderBoxAction.h"

#include "GameMechanics/SolitaireEngine.h"

void SliderBoxAction::ExecuteLogic(SolitaireEngine&) {
    _isMoved = _sliderBox.InTable();
    if (_isMoved)
        _sliderBox.ChangeState();
}

BaseUndoAction* SliderBoxAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<SliderBoxUndoAction>(_sliderBox); }
