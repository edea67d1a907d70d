#pragma once

#include "GameMechanics/TableElements/TableElement.h"
#include "GameMechanics/UndoLog.h"

// Counts the player's moves, acts with the last one of its count and begins anew.
class CountingElement : public TableElement {
public:
    CountingElement(SolitaireEngine& engine, TableElementSettings& settings, int count) : TableElement(engine, settings), Counter(count) {}

    int Counter;  // moves left until it acts

    bool IgnoreForWinCondition() const override { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override {
        if (!owner.IsUserTriggeredAction() || owner.IsChildAction())
            return;
        _before.Remember(owner, Counter);
        if (--Counter <= 0)
            actions.push_back(&CreateAction());
    }
    void OnUndoAction(BaseUndoAction& undo) override { _before.TakeBack(undo, Counter); }

protected:
    virtual BaseUserAction& CreateAction() = 0;

private:
    UndoLog<int> _before;
};

// What such an element does, unless it has gone meanwhile.
class CountingAction : public BaseUserAction {
public:
    explicit CountingAction(CountingElement& element) : _element(element) {}

    bool HasUndo() const override { return _hasActed; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) final {
        _hasActed = _element.InTable();
        if (_hasActed)
            _element.Counter = Act(engine);
    }
    virtual int Act(SolitaireEngine& engine) = 0;  // answers how many moves it waits now

private:
    CountingElement& _element;
    bool _hasActed = false;
};
