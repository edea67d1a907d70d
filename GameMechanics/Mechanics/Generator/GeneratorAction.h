#pragma once

#include "GameMechanics/CardEffects/AcquiredEffect.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class GeneratorCardEffect;

// Counts a move for a generator, which throws ice onto other cards when its count is 0. A JellyMakerCardEffect doesn't count, but throws
// its jelly at once. Each generator throws only once.
class GeneratorAction final : public BaseUserAction {
public:
    explicit GeneratorAction(GeneratorCardEffect& generator) : Generator(generator) {}

    GeneratorCardEffect& Generator;
    List<AcquiredEffect> AcquiredEffects;

    bool HasThrown() const { return _triggered; }
    bool HasUndo() const override { return _updated; }
    bool IsAnimating(const TableElement& element) const override;
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;

private:
    bool IsCounting() const;
    List<Card*, 16> FindTargetCards(SolitaireEngine& engine) const;

    bool _triggered = false, _updated = false;
};

class GeneratorUndoAction final : public BaseUndoAction {
public:
    explicit GeneratorUndoAction(GeneratorAction& action) : Step(action) {}

    GeneratorAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
