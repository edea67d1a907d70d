#include "GameMechanics/Mechanics/Semaphore/InterceptAction.h"

#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudElement.h"
#include "GameMechanics/SolitaireEngine.h"

// A semaphore, shown as balls of yarn on a needle, catches a played card if the card meets one of its conditions. When all conditions are
// met, the semaphore and its cloud leave the table.
void InterceptAction::ExecuteLogic(SolitaireEngine& engine) {
    bool isAlreadyCaught = _play.Intercept;  // by another semaphore
    if (isAlreadyCaught)
        return;

    TargetCondition = Semaphore.FindMatchingCondition(_play.BaseCard);
    if (!TargetCondition)
        return;
    _play.Intercept = this;
    Semaphore.CompleteCondition(*TargetCondition);
    if (!Semaphore.Conditions.empty())
        return;

    auto& cloud = Semaphore.Cloud();
    if (cloud.InTable()) {  // another semaphore may already have removed the same cloud
        RemovedElements.push_back({&cloud, engine.RemoveElementFromTable(cloud)});
        cloud.UpdateBlockedElementsEffects();
    }
    RemovedElements.push_back({&Semaphore, engine.RemoveElementFromTable(Semaphore)});
}

bool InterceptAction::IsChanging(const TableElement& element) const {
    for (auto& removed : RemovedElements)
        if (removed.Element == &element)
            return true;
    return &element == &Semaphore;
}

BaseUndoAction* InterceptAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<InterceptUndoAction>(*this); }

void InterceptUndoAction::ExecuteLogic(SolitaireEngine& engine) {
    for (auto& removed : Step.RemovedElements)
        engine.ReturnElementToTable(*removed.Element, removed.BlockedBy);
    Step.Semaphore.ReopenCondition(*Step.TargetCondition);
    Step.Semaphore.Cloud().UpdateBlockedElementsEffects();
}
