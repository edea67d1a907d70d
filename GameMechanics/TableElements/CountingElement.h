#pragma once

#include "GameMechanics/TableElements/TableElement.h"
#include "GameMechanics/UndoLog.h"
#include "GameMechanics/UserActions/StepAction.h"

// Counts the player's moves and acts with the last one of its count. Its action begins the next one.
class CountingElement : public TableElement {
public:
    CountingElement(SolitaireEngine& engine, TableElementSettings& settings, int count) : TableElement(engine, settings), Counter(count) {}

    int Counter;  // moves left until it acts

    bool IgnoreForWinCondition() const override { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override {
        if (!StepAction::GoesWith(owner))
            return;
        _before.Remember(owner, Counter);
        if (--Counter <= 0)
            actions.push_back(&CreateAction());
    }
    void OnUndoAction(BaseUndoAction& undo) override { _before.TakeBack(undo, Counter); }

protected:
    virtual StepAction& CreateAction() = 0;

private:
    UndoLog<int> _before;
};
