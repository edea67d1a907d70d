#pragma once

#include "Utility/Event.h"

#include <vector>

class BaseUndoAction;
class BaseUserAction;

// The moves that can be taken back, the newest last.
class UndoLogicController {
public:
    Event<> Updated{"undo stack"};

    void Initialize(bool isUnlimitedMode) { _isUnlimitedMode = isUnlimitedMode; }

    // One free undo: over as soon as a move has been taken back.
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
    // Callers ask HasActions first; null for an empty stack.
    BaseUndoAction* RemoveLastAction() {
        if (_baseUndoActions.empty())
            return nullptr;
        auto* last = _baseUndoActions.back();
        _baseUndoActions.pop_back();
        _used = true;
        Updated.Raise();
        return last;
    }
    // A copter takes its card while the player plays on. Before a move is taken back, its log gets all that older moves have
    // done since: so everything comes back in the opposite order, and finds the table as it left it.
    void HandOverLateSteps(BaseUserAction& newer);

private:
    std::vector<BaseUndoAction*> _baseUndoActions;
    bool _isUnlimitedMode = false;
    bool _used = false;
};
