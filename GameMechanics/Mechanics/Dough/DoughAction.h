#pragma once

#include "GameMechanics/UserActions/StepAction.h"
#include "Utility/Vector.h"

class Card;
class Dough;

// Shrinks a dough by a step, or returns it to its full size, and calculates which of its cards cover each other now.
class DoughAction final : public StepAction {
public:
    explicit DoughAction(Dough& dough);

    // The state of a card before the step. Despite its name, NewPosition is the old position.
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
    bool IsAnimating(const TableElement& element) const override;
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

    // True if the parent move had removed a card that lay on the cards of the dough. Before that card returns, they must be
    // at their old places again.
    bool ExecuteUndoBeforeParent() const override;
    bool IsAnimating(const TableElement& element) const override { return Step.IsAnimating(element); }

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
