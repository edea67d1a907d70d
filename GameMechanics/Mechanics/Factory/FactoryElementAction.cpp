#include "GameMechanics/Mechanics/Factory/FactoryElementAction.h"

#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

// Returns whether all follow-up moves that may take cards off the belt have run.
bool FactoryElementAction::IsLast() const {
    auto& followUps = Parent->AutoCompleteActions;
    return std::none_of(followUps.begin(), followUps.end(),
                        [](auto* action) { return !action->IsStarted && action->IsAwaitedByFactories(); });
}

void FactoryElementAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!FactoryElement.InTable())
        return;

    // Other follow-up moves may still take cards off the belt, so try again after them.
    if (Parent && !IsLast()) {
        auto& repeatedAction = engine.Make<FactoryElementAction>(FactoryElement);
        repeatedAction.Parent = Parent;
        Parent->AutoCompleteActions.push_back(&repeatedAction);
        return;
    }

    float movedDistance = FactoryElement.CurrentNormalDistance();
    if (movedDistance == FactoryElement.ServedDistance)
        return;

    for (auto& rider : FactoryElement.TargetCards)
        if (FactoryElement.IsDue(rider))
            AcquiredTargets.push_back(AcquiredEffect(*rider.card, FactoryElement.CreateProduct(*rider.card)));
    for (auto& acquired : AcquiredTargets)
        acquired.NewEffect->OnInitialized();
    _servedDistanceBefore = FactoryElement.ServedDistance;
    FactoryElement.ServedDistance = movedDistance;
}

BaseUndoAction* FactoryElementAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<FactoryElementUndoAction>(*this); }

void FactoryElementUndoAction::ExecuteLogic(SolitaireEngine&) {
    for (size_t i = Step.AcquiredTargets.size(); i-- > 0;)
        Step.AcquiredTargets[i].Undo();
    Step.FactoryElement.ServedDistance = *Step._servedDistanceBefore;
}
