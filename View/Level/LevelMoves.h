#pragma once

#include "GameMechanics/UserActions/BaseUserAction.h"

#include <memory>
#include <vector>

class LevelViewController;
class Routine;

// Runs the moves of a level on the screen. First runs the logic of a move and of all its follow-up moves, without waiting. Then shows each
// of these moves in a routine of its own, the follow-ups first. Until the routines have ended, keeps locked whatever the player must not
// use meanwhile: the table, the stock or the undo button.
class LevelMoves final : public IActionExecutor {
public:
    explicit LevelMoves(LevelViewController& level) : _level(level) {}

    // Runs a move of the player, or a follow-up move. Once the level is won, lost or left, only marks the move as finished.
    void ExecuteUserAction(BaseUserAction& move) override;
    void OnLogicExecuted(BaseUserAction& move) override;

    const std::vector<BaseUserAction*>& ActiveActions() const { return _topLevelMoves; }
    bool IsAnimating(const TableElement& element) const;  // the view of a running move still has to change how the element looks

private:
    struct Shown {
        BaseUserAction* move;
        bool locksUndo = false, locksStock = false, locksTable = false;
        bool isViewFinished = false;
    };

    Shown& GetOrAddState(BaseUserAction& move);
    Shown* Find(const BaseUserAction* move);
    Routine Show(BaseUserAction& move);
    void Finish(BaseUserAction& move);

    LevelViewController& _level;
    int _depth = 0;
    std::vector<BaseUserAction*> _movesToNotify;  // moves that the views are notified of (NotifiesViews), in the order of their logic
    std::vector<BaseUserAction*> _movesToShow;  // moves whose logic has run; their views start when the outermost ExecuteUserAction() ends
    std::vector<std::unique_ptr<Shown>> _running;  // all moves that are being shown
    std::vector<BaseUserAction*> _topLevelMoves;  // the moves in _running that have no parent
};
