#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreElement.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class PlayRegularCardAction;

// What left the table, and which elements it had covered.
struct RemovedElements {
    TableElement* Element;
    List<int32_t> BlockedBy;
};

// A ball of yarn catches the card that was played. Only one does: the first one that finds the card still free.
class InterceptAction final : public BaseUserAction {
public:
    InterceptAction(SemaphoreElement& semaphore, PlayRegularCardAction& play) : Semaphore(semaphore), _play(play) {}

    SemaphoreElement& Semaphore;
    InterceptCondition* TargetCondition = nullptr;  // none: another ball was faster
    List<::RemovedElements> RemovedElements;        // with the last ball

    bool IsChanging(const TableElement& element) const;

    bool ShouldAcquireUndoMutex() const override { return true; }
    bool HasUndo() const override { return TargetCondition; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;

private:
    PlayRegularCardAction& _play;
};

class InterceptUndoAction final : public BaseUndoAction {
public:
    explicit InterceptUndoAction(InterceptAction& step) : Step(step) {}

    InterceptAction& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override;
};
