#pragma once

#include "GameMechanics/Cards/CardUtil.h"
#include "GameMechanics/TableElements/CountingElement.h"

class MegaDealer;

// A box deals its cards.
class MegaDealerAction final : public CountingAction {
public:
    explicit MegaDealerAction(MegaDealer& dealer);

    ::MegaDealer& MegaDealer;
    List<SpawnedCard> CreatedCards;

    // The box pops its cards first, and then begins anew.
    bool IsShowing(const TableElement& element) const override;
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    int Act(SolitaireEngine& engine) override;
    void TakeBackAct(SolitaireEngine& engine, BaseUndoAction& undo) override;
    void OnFinish() override;

private:
    int64_t _seedBefore = 0;
};

class MegaDealerUndoAction final : public CountingUndoAction<MegaDealerAction> {
public:
    using CountingUndoAction::CountingUndoAction;
};
