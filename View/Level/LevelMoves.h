#pragma once

#include "GameMechanics/UserActions/BaseUserAction.h"

#include <memory>
#include <vector>

class LevelViewController;
class Routine;

// Runs the moves of a level on screen. The logic of a move and of all that follows from it is over before anything is
// shown, so the truth never waits for a picture. Then each of them is shown by a routine of its own: follow-ups first, the
// move itself last. Here lie the locks that keep the player's fingers off what is being shown.
class LevelMoves final : public IActionExecutor {
public:
    explicit LevelMoves(LevelViewController& level) : _level(level) {}

    // Of the player, or of whatever follows. Once the level has ended nothing starts any more.
    void ExecuteUserAction(BaseUserAction& move) override;
    void OnLogicExecuted(BaseUserAction& move) override;

    bool IsPlaying() const { return !_top.empty(); }  // a move of the player is being shown
    const std::vector<BaseUserAction*>& ActiveActions() const { return _top; }
    bool IsShowing(const TableElement& element) const;  // some move still has to bring it to its new look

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
    std::vector<BaseUserAction*> _told;            // by whom views are told of them, in the order of their logic
    std::vector<BaseUserAction*> _ready;           // their logic is over, their views wait for the outermost call's end
    std::vector<std::unique_ptr<Shown>> _running;  // all that are being shown
    std::vector<BaseUserAction*> _top;             // those of the player among them
};
