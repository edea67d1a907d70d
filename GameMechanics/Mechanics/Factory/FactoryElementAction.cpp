#include "GameMechanics/Mechanics/Factory/FactoryElementAction.h"

#include "GameMechanics/SolitaireEngine.h"

#include <algorithm>

// Returns whether all follow-up moves that may take cards off the belt have run.
bool FactoryElementAction::IsLast() const {
    auto& followUps = Parent->AutoCompleteActions;
    return std::none_of(followUps.begin(), followUps.end(),
                        [](auto* action) { return !action->IsStarted && action->IsAwaitedByFactories(); });
}

void FactoryElementAction::AddEffectTo(Card& card) {
    AcquiredTargets.push_back(AcquiredEffect(card, FactoryElement.CreateProduct(card)));  // its constructor adds the effect to the card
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

    // Each distance says how far the belt has moved since the start of the level. Cards that have reached the machine between LastDistance
    // and now get the effect.
    float distance = FactoryElement.CurrentNormalDistance();
    bool hasBeltMoved = distance != FactoryElement.LastDistance;
    if (!hasBeltMoved)
        return;

    for (auto& cardOnBelt : FactoryElement.TargetCards)
        if (FactoryElement.ShouldGetEffect(cardOnBelt))
            AddEffectTo(*cardOnBelt.card);
    for (auto& acquired : AcquiredTargets)
        acquired.NewEffect->OnInitialized();  // may use random numbers: saved seeds depend on the order
    _previousDistance = FactoryElement.LastDistance;  // for an undo
    FactoryElement.LastDistance = distance;
}

BaseUndoAction* FactoryElementAction::GetUndoAction(SolitaireEngine& engine) { return &engine.Make<FactoryElementUndoAction>(*this); }

void FactoryElementUndoAction::ExecuteLogic(SolitaireEngine&) {
    for (size_t i = Step.AcquiredTargets.size(); i-- > 0;)
        Step.AcquiredTargets[i].Undo();
    Step.FactoryElement.LastDistance = *Step._previousDistance;
}
