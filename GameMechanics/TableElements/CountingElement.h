#pragma once

#include "GameMechanics/TableElements/TableElement.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// Counts the player's moves, acts at the end of its count and begins anew.
class CountingElement : public TableElement {
public:
    CountingElement(SolitaireEngine& engine, TableElementSettings& settings, int count) : TableElement(engine, settings), Counter(count) {}

    int Counter;  // moves left until it acts

    bool IgnoreForWinCondition() const override { return true; }
    void AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) override {
        if (owner.IsUserTriggeredAction() && !owner.IsChildAction())
            actions.push_back(&CreateAction());
    }

protected:
    virtual BaseUserAction& CreateAction() = 0;
};

// One of the player's moves goes by for such an element, unless it has gone meanwhile.
class CountingAction : public BaseUserAction {
public:
    explicit CountingAction(CountingElement& element) : _element(element) {}

    bool HasCounted() const { return _hasCounted; }
    bool HasActed() const { return _hasActed; }
    bool HasUndo() const override { return _hasCounted; }

    void TakeBack(SolitaireEngine& engine, BaseUndoAction& undo) {
        _element.Counter = _counterBefore;
        if (_hasActed)
            TakeBackAct(engine, undo);
    }

protected:
    void ExecuteLogic(SolitaireEngine& engine) final {
        if (!_element.InTable())
            return;
        _hasCounted = true;
        _counterBefore = _element.Counter;
        if (--_element.Counter > 0)
            return;
        _hasActed = true;
        _element.Counter = Act(engine);
    }
    virtual int Act(SolitaireEngine& engine) = 0;  // answers how many moves it waits now
    virtual void TakeBackAct(SolitaireEngine& engine, BaseUndoAction& undo) = 0;

private:
    CountingElement& _element;
    int _counterBefore = 0;
    bool _hasCounted = false;
    bool _hasActed = false;
};

template <class Action>
class CountingUndoAction : public BaseUndoAction {
public:
    explicit CountingUndoAction(Action& step) : Step(step) {}

    Action& Step;

protected:
    void ExecuteLogic(SolitaireEngine& engine) override { Step.TakeBack(engine, *this); }
};
