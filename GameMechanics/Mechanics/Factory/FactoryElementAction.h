#pragma once

#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "GameMechanics/Mechanics/Factory/FactoryElement.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Adds the factory's effect to all cards that have reached the factory since its last action.
class FactoryElementAction final : public BaseUserAction {
public:
    explicit FactoryElementAction(::FactoryElement& factory) : FactoryElement(factory) {}

    ::FactoryElement& FactoryElement;
    List<AcquiredEffect> AcquiredTargets;

    bool HasUndo() const override { return _previousDistance.has_value(); }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    bool IsAwaitedByFactories() const override { return false; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;

private:
    friend class FactoryElementUndoAction;
    bool IsLast() const;
    void AddEffectTo(Card& card);

    std::optional<float> _previousDistance;  // empty if the belt hasn't moved
};

class FactoryElementUndoAction final : public BaseUndoAction {
public:
    explicit FactoryElementUndoAction(FactoryElementAction& action) : Step(action) {}

    FactoryElementAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
