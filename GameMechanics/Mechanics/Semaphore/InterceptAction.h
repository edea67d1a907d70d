#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreElement.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

class PlayRegularCardAction;

// An element that has left the table, and the ids of the elements that it had covered.
struct RemovedElements {
    TableElement* Element;
    List<int32_t> BlockedBy;
};

// Lets a semaphore catch the card that is being played, if the card meets one of its conditions. If several semaphores could catch the
// card, only the first one does.
class InterceptAction final : public BaseUserAction {
public:
    InterceptAction(SemaphoreElement& semaphore, PlayRegularCardAction& play) : Semaphore(semaphore), _play(play) {}

    SemaphoreElement& Semaphore;
    InterceptCondition* TargetCondition = nullptr;  // null if the semaphore hasn't caught the card
    List<::RemovedElements> RemovedElements;        // the cloud and the semaphore, if its last condition was met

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
