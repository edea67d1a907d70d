#pragma once

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/UserActions/StepAction.h"

class MegaDealer;

// A box deals its cards.
class MegaDealerAction final : public StepAction {
public:
    explicit MegaDealerAction(MegaDealer& dealer);

    ::MegaDealer& MegaDealer;
    List<SpawnedCard> CreatedCards;
    int64_t SeedBefore = 0;

    // The box pops its cards first, and then begins anew.
    bool IsShowing(const TableElement& element) const override;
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
