#include "GameMechanics/Mechanics/Factory/FactoryElementAction.h"

#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

bool FactoryElementAction::IsLast() const {
    auto& all = Parent->AutoCompleteActions;
    return std::none_of(all.begin(), all.end(), [](auto* action) { return !action->IsStarted && action->IsAwaitedByFactories(); });
}

void FactoryElementAction::ExecuteLogic(SolitaireEngine& engine) {
    if (!FactoryElement.InTable())
        return;
    // Other follow-up moves may still take cards off the belt, so try again after them.
    if (Parent && !IsLast()) {
        auto& later = engine.Make<FactoryElementAction>(FactoryElement);
        later.Parent = Parent;
        Parent->AutoCompleteActions.push_back(&later);
        return;
    }
    float ran = FactoryElement.CurrentNormalDistance();
    if (ran == FactoryElement.Served)
        return;
    for (auto& rider : FactoryElement.TargetCards)
        if (FactoryElement.IsDue(rider))
            AcquiredTargets.push_back(AcquiredEffect(*rider.card, FactoryElement.CreateProduct(*rider.card)));
    for (auto& acquired : AcquiredTargets)
        acquired.NewEffect->OnInitialized();
    _servedBefore = std::exchange(FactoryElement.Served, ran);
}

BaseUndoAction* FactoryElementAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<FactoryElementUndoAction>(*this); }

void FactoryElementUndoAction::ExecuteLogic(SolitaireEngine&) {
    for (size_t i = Step.AcquiredTargets.size(); i-- > 0;)
        Step.AcquiredTargets[i].TakeBack();
    Step.FactoryElement.Served = *Step._servedBefore;
}
