#include "GameMechanics/Mechanics/RedCarpet/RedCarpetAction.h"

#include "GameMechanics/SolitaireEngine.h"

// The played card has met the next condition of the carpet. So the carpet rolls up a little and uncovers some of its cards.
void RedCarpetAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!_redCarpet.Accepts(_play))
        return;
    AppliedCondition = _redCarpet.Current();
    AppliedCondition->Active = false;
    for (int32_t id : AppliedCondition->BlockedBy)
        engine.TableController.GetElement(id).GetSettings().BlockedBy.Remove(_redCarpet.Id);
}

void RedCarpetAction::FindAutoCompletedActions(SolitaireEngine& engine) {
    if (AppliedCondition)
        AddAutoActions(engine, AppliedCondition->BlockedBy, /*delay=*/0);
}

BaseUndoAction* RedCarpetAction::GetUndoAction(SolitaireEngine& engine) {
    return &engine.Make<RedCarpetUndoAction>(_redCarpet, *AppliedCondition);
}

void RedCarpetUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    AppliedCondition.Active = true;
    for (int32_t id : AppliedCondition.BlockedBy)
        engine.TableController.GetElement(id).GetSettings().BlockedBy.push_back(_redCarpet.Id);
}
