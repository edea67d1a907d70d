#pragma once

#include "Utility/Event.h"

#include <vector>

class BaseUndoAction;
class BaseUserAction;

// The undo records of all moves that can be undone, the newest last.
class UndoLogicController {
public:
    Event<> Updated{"undo stack"};

    void Initialize(bool isUnlimitedMode) { _isUnlimitedMode = isUnlimitedMode; }

    // True if the level gives the player one free undo, until the first move was undone.
    bool IsUnlimitedMode() const { return _isUnlimitedMode && !_used; }
    void RigForTutorial() {
        _isUnlimitedMode = true;
        _used = false;
    }

    bool HasActions() const { return !_baseUndoActions.empty(); }
    size_t Count() const { return _baseUndoActions.size(); }
    void AddAction(BaseUndoAction& undo) {
        _baseUndoActions.push_back(&undo);
        Updated.Raise();
    }
    void RemoveAction(BaseUndoAction& undo) {
        std::erase(_baseUndoActions, &undo);
        Updated.Raise();
    }
    // Returns null if the stack is empty; callers check HasActions() first.
    BaseUndoAction* RemoveLastAction() {
        if (_baseUndoActions.empty())
            return nullptr;
        auto* last = _baseUndoActions.back();
        _baseUndoActions.pop_back();
        _used = true;
        Updated.Raise();
        return last;
    }
    // Call this before a move is undone. A copter takes its card while the player goes on playing, so an older move may have
    // changed the table after this newer one. Moves these late steps into the log (Executed) of the newer move, so that everything
    // is undone in reverse order.
    void MoveLateStepsTo(BaseUserAction& newer);

private:
    std::vector<BaseUndoAction*> _baseUndoActions;
    bool _isUnlimitedMode = false;
    bool _used = false;
};
