#pragma once

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class SplitCardEffect;

// Puts two new cards onto the table where a split card lay. The card itself is removed by the move that plays it.
class SplitCardAction final : public BaseUserAction {
public:
    explicit SplitCardAction(::SplitCardEffect& effect) : SplitCardEffect(effect) {}

    ::SplitCardEffect& SplitCardEffect;
    List<SpawnedCard> Halves;

    bool HasUndo() const override { return !Halves.empty(); }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
    void OnFinish() override;
};

class SplitCardUndoAction final : public BaseUndoAction {
public:
    explicit SplitCardUndoAction(SplitCardAction& action) : Step(action) {}

    SplitCardAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
