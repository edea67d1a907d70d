#pragma once

#include "GameMechanics/UserActions/StepAction.h"
#include "Utility/Vector.h"

class Card;
class Dough;

// A dough shrinks a step, or springs back, and its cards cover each other anew.
class DoughAction final : public StepAction {
public:
    explicit DoughAction(Dough& dough);

    // A card as it was before.
    struct DoughCardShuffleInfo {
        Card* MyCard;
        List<int32_t> BlockedBy;
        Vector3 NewPosition;
    };

    Dough& MyDough;
    List<DoughCardShuffleInfo, 8> ShuffleInfos;
    int CurrentCounter = 0;
    float CurrentRetreat = 0;

    bool ShouldAcquireUndoMutex() const override { return true; }
    bool IsShowing(const TableElement& element) const override;
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;
    void OnViewEnded(SolitaireEngine& engine) override;

protected:
    void FindAutoCompletedActions(SolitaireEngine& engine) override;
    void Step(SolitaireEngine& engine) override;
};

class DoughUndoCardAction final : public BaseUndoAction {
public:
    explicit DoughUndoCardAction(DoughAction& action) : Step(action) {}

    DoughAction& Step;

    // The card that comes back must find the others as it left them.
    bool ExecuteUndoBeforeParent() const override;
    bool IsShowing(const TableElement& element) const override { return Step.IsShowing(element); }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
