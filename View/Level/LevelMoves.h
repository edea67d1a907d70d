#pragma once

#include "GameMechanics/UserActions/BaseUserAction.h"

#include <memory>
#include <vector>

class LevelViewController;
class Routine;

// Runs the moves of a level on the screen. First runs the logic of a move and of all its follow-ups, without waiting. Then starts a routine
// for each of them that shows it: the follow-ups first, the move itself last. Until these have ended, it locks what the player must not use
// meanwhile: the table, the stock or the undo button.
class LevelMoves final : public IActionExecutor {
public:
    explicit LevelMoves(LevelViewController& level) : _level(level) {}

    // For moves of the player and for their follow-ups. Once the level is settled, only marks the move as finished.
    void ExecuteUserAction(BaseUserAction& move) override;
    void OnLogicExecuted(BaseUserAction& move) override;

    bool IsPlaying() const { return !_top.empty(); }  // a top-level move is being shown
    const std::vector<BaseUserAction*>& ActiveActions() const { return _top; }
    bool IsShowing(const TableElement& element) const;  // the view of some move still has to change how the element looks

private:
    struct Shown {
        BaseUserAction* move;
        bool locksUndo = false, locksStock = false, locksTable = false;
        bool isViewFinished = false;
    };

    Shown& StateOf(BaseUserAction& move);
    Shown* Find(const BaseUserAction* move);
    Routine Show(BaseUserAction& move);
    void Finish(BaseUserAction& move);

    LevelViewController& _level;
    int _depth = 0;
    std::vector<BaseUserAction*> _told;  // moves about which the views are notified (NotifiesViews), in the order of their logic
    std::vector<BaseUserAction*> _ready;  // moves whose logic has run; their views start at the end of the outermost call
    std::vector<std::unique_ptr<Shown>> _running;  // all moves that are being shown
    std::vector<BaseUserAction*> _top;  // the top-level moves among them
};
