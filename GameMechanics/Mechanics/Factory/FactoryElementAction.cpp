#include "GameMechanics/Mechanics/Factory/FactoryElementAction.h"

#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

// Returns whether all follow-up moves that may take cards off the belt have run.
bool FactoryElementAction::IsLast() const {
    auto& followUps = Parent->AutoCompleteActions;
    return std::none_of(followUps.begin(), followUps.end(),
                        [](auto* action) { return !action->IsStarted && action->IsAwaitedByFactories(); });
}

// When the belt has moved, all cards that have reached the machine over it get the factory's effect, for example ice.
void FactoryElementAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!FactoryElement.InTable())
        return;

    // Other follow-up moves may still take cards off the belt, which moves it further. So add a new FactoryElementAction after them, and do
    // nothing now.
    if (Parent && !IsLast()) {
        auto& laterAction = engine.Make<FactoryElementAction>(FactoryElement);
        laterAction.Parent = Parent;
        Parent->AutoCompleteActions.push_back(&laterAction);
        return;
    }

    float movedDistance = FactoryElement.CurrentNormalDistance();  // how far the belt has moved since the level started
    bool hasBeltMoved = movedDistance != FactoryElement.ServedDistance;  // since cards last got the effect
    if (!hasBeltMoved)
        return;

    for (auto& rider : FactoryElement.TargetCards)
        if (FactoryElement.IsDue(rider))
            AcquiredTargets.push_back(AcquiredEffect(*rider.card, FactoryElement.CreateProduct(*rider.card)));
    for (auto& acquired : AcquiredTargets)
        acquired.NewEffect->OnInitialized();  // may use random numbers: saved seeds depend on the order
    _servedDistanceBefore = FactoryElement.ServedDistance;
    FactoryElement.ServedDistance = movedDistance;
}

BaseUndoAction* FactoryElementAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<FactoryElementUndoAction>(*this); }

void FactoryElementUndoAction::ExecuteLogic(SolitaireEngine&) {
    for (size_t i = Step.AcquiredTargets.size(); i-- > 0;)
        Step.AcquiredTargets[i].Undo();
    Step.FactoryElement.ServedDistance = *Step._servedDistanceBefore;
}
