#pragma once

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// What a table element does after each move of the player, or after a certain number of moves if it is a CountingElement. Does nothing if
// the element has left the table meanwhile.
class StepAction : public BaseUserAction {
public:
    explicit StepAction(TableElement& element) : _element(element) {}

    // Returns true for moves of the player. Elements don't count follow-up moves.
    static bool IsPlayerMove(const BaseUserAction& move) { return move.IsUserTriggeredAction() && !move.IsChildAction(); }

    bool HasUndo() const final { return _isDone; }

protected:
    void ExecuteLogic(SolitaireEngine& engine) final {
        _isDone = _element.InTable();
        if (_isDone)
            Step(engine);
    }
    virtual void Step(SolitaireEngine& engine) = 0;

private:
    TableElement& _element;
    bool _isDone = false;
};

// For an element that does the same after every move: calls its Step(), and StepBack() for the undo.
template <class Element>
class PlainStepAction final : public StepAction {
public:
    explicit PlainStepAction(Element& element) : StepAction(element), _element(element) {}

    static void AddTo(BaseUserAction& move, List<BaseUserAction*>& actions, Element& element) {
        if (IsPlayerMove(move))
            actions.push_back(&element.Controller.template Make<PlainStepAction>(element));
    }

    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override { return &engine.Make<Undo>(_element); }

protected:
    void Step(SolitaireEngine&) override { _element.Step(); }

private:
    class Undo final : public BaseUndoAction {
    public:
        explicit Undo(Element& element) : _element(element) {}

    protected:
        void ExecuteLogic(SolitaireEngine&) override { _element.StepBack(); }

    private:
        Element& _element;
    };

    Element& _element;
};
