#include "GameMechanics/Mechanics/Semaphore/InterceptAction.h"

#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudElement.h"
#include "GameMechanics/SolitaireEngine.h"

void InterceptAction::ExecuteLogic(SolitaireEngine& engine) {
    if (_play.Intercept)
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
