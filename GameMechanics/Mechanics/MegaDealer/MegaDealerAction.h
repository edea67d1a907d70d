#pragma once

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/UserActions/StepAction.h"

class MegaDealer;

// Deals new cards from a MegaDealer.
class MegaDealerAction final : public StepAction {
public:
    explicit MegaDealerAction(::MegaDealer& dealer);

    ::MegaDealer& MegaDealer;
    List<SpawnedCard> CreatedCards;
    int64_t SeedBefore = 0;

    // The view of this move shows the cards coming out first, and only then the new count of the box.
    bool IsAnimating(const TableElement& element) const override;
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void Step(SolitaireEngine& engine) override;
    void OnFinish() override;
};

class MegaDealerUndoAction final : public BaseUndoAction {
public:
    explicit MegaDealerUndoAction(MegaDealerAction& step) : Step(step) {}

    MegaDealerAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
