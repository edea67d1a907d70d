#pragma once

#include "GameMechanics/TableElements/TableElement.h"
#include "GameMechanics/UndoLog.h"
#include "GameMechanics/UserActions/StepAction.h"

// A table element that counts the player's moves and acts when the count has run out. Its action starts the next count.
class CountingElement : public TableElement {
public:
    CountingElement(SolitaireEngine& engine, TableElementSettings& settings, int count) : TableElement(engine, settings), Counter(count) {}

    int Counter;  // moves until it acts

    bool IgnoreForWinCondition() const override { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override {
        if (!StepAction::IsPlayerMove(owner))
            return;
        _undoLog.SaveOldValue(owner, Counter);
        if (--Counter <= 0)
            actions.push_back(&CreateAction());
    }
    void OnUndoAction(BaseUndoAction& undo) override { _undoLog.Restore(undo, Counter); }

protected:
    virtual StepAction& CreateAction() = 0;

private:
    UndoLog<int> _undoLog;
};
