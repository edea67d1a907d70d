#pragma once

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

// What an element does with the player's moves, unless it has gone meanwhile: with each of them, or with the last one of a
// count (CountingElement).
class StepAction : public BaseUserAction {
public:
    explicit StepAction(TableElement& element) : _element(element) {}

    // What follows from a move brings no element a step on.
    static bool GoesWith(const BaseUserAction& move) { return move.IsUserTriggeredAction() && !move.IsChildAction(); }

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

// For an element that goes on with every move, and knows the way back.
template <class Element>
class PlainStepAction final : public StepAction {
public:
    explicit PlainStepAction(Element& element) : StepAction(element), _element(element) {}

    static void AddTo(BaseUserAction& move, List<BaseUserAction*>& actions, Element& element) {
        if (GoesWith(move))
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
