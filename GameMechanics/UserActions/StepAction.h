#pragma once

#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"

template <class Element>
class StepUndoAction final : public BaseUndoAction {
public:
    explicit StepUndoAction(Element& element) : _element(element) {}

protected:
    void ExecuteLogic(SolitaireEngine&) override { _element.StepBack(); }

private:
    Element& _element;
};

// An element goes one step on with every move of the player, unless it has gone meanwhile.
template <class Element>
class StepAction final : public BaseUserAction {
public:
    explicit StepAction(Element& element) : _element(element) {}

    static void AddTo(BaseUserAction& move, List<BaseUserAction*>& actions, Element& element) {
        if (move.IsUserTriggeredAction() && !move.IsChildAction())
            actions.push_back(&element.Controller.template Make<StepAction>(element));
    }

    bool HasUndo() const override { return _isDone; }
    BaseUndoAction* GetUndoAction(SolitaireEngine& engine) override { return &engine.Make<StepUndoAction<Element>>(_element); }

protected:
    void ExecuteLogic(SolitaireEngine&) override {
        _isDone = _element.InTable();
        if (_isDone)
            _element.Step();
    }

private:
    Element& _element;
    bool _isDone = false;
};
