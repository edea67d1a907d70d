#include "GameMechanics/Controllers/UndoLogicController.h"

#include "GameMechanics/UserActions/BaseUndoAction.h"

#include <algorithm>

void UndoLogicController::MoveLateStepsTo(BaseUserAction& newer) {
    auto isLate = [&](const BaseUserAction* action) { return action->LastChangeNumber() > newer.Number; };

    for (auto* undo : _baseUndoActions) {
        auto& steps = undo->Owner->Executed;
        std::copy_if(steps.begin(), steps.end(), std::back_inserter(newer.Executed), isLate);
        steps.erase(std::remove_if(steps.begin(), steps.end(), isLate), steps.end());
    }

    std::stable_sort(newer.Executed.begin(), newer.Executed.end(),
                     [](auto* a, auto* b) { return a->LastChangeNumber() < b->LastChangeNumber(); });
}
