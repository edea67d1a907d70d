#include "GameMechanics/Controllers/UndoLogicController.h"

#include "GameMechanics/UserActions/BaseUndoAction.h"

#include <algorithm>

// Prepares the undo of `newer`, the player's last move. An older move may have sent a copter that took its card only after the newer move
// had begun. The undo must first put this card back. So this function moves such late steps from the older moves to the list that the undo
// goes through.
void UndoLogicController::MoveLateStepsTo(BaseUserAction& newer) {
    auto isLate = [&](const BaseUserAction* step) { return step->LastChangeNumber() > newer.Number; };

    for (auto* undo : _baseUndoActions) {  // of the older moves: the undo of `newer` has already left this list
        auto& steps = undo->Owner->Executed;
        std::copy_if(steps.begin(), steps.end(), std::back_inserter(newer.Executed), isLate);
        steps.erase(std::remove_if(steps.begin(), steps.end(), isLate), steps.end());
    }

    std::stable_sort(newer.Executed.begin(), newer.Executed.end(),
                     [](auto* a, auto* b) { return a->LastChangeNumber() < b->LastChangeNumber(); });
}
