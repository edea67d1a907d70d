#include "View/Level/LevelMoves.h"

#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Model/Level/LevelModel.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

LevelMoves::Shown* LevelMoves::Find(const BaseUserAction* move) {
    for (auto& shown : _running)
        if (shown->move == move)
            return shown.get();
    return nullptr;
}

// Returns the entry of a move that is being shown, with the locks that it holds.
LevelMoves::Shown& LevelMoves::GetOrAddState(BaseUserAction& move) {
    if (auto* known = Find(&move))
        return *known;
    return *_running.emplace_back(std::make_unique<Shown>(Shown{&move}));
}

bool LevelMoves::IsAnimating(const TableElement& element) const {
    for (auto& shown : _running)
        if (!shown->isViewFinished && shown->move->IsAnimating(element))
            return true;
    return false;
}

// Changes the state of the level at once, and then starts the animations. RunLogic() calls this function again for each follow-up move. So
// the animations of all these moves start together when the outermost call ends, those of the follow-up moves first.
void LevelMoves::ExecuteUserAction(BaseUserAction& move) {
    bool isLevelOver = _level.IsSettled();
    if (isLevelOver) {
        move.Finish();
        return;
    }

    ++_depth;
    bool hasRun = move.RunLogic(*this, _level.SolitaireEngine());  // false if the move has already run before
    --_depth;
    if (hasRun) {
        _movesToShow.push_back(&move);
        bool isFollowUp = move.IsChildAction();
        if (!isFollowUp)
            _topLevelMoves.push_back(&move);  // the level is at rest when none of these moves is left (ActiveActions)
    }
    bool isOutermostCall = _depth == 0;  // also true for a follow-up that runs later, for example when a copter takes its card
    if (!isOutermostCall)
        return;

    // Notify the views only now: they read the state of the table, which must already include all follow-up moves.
    auto movesToNotify = std::exchange(_movesToNotify, {});  // RunLogic() has filled it, through OnLogicExecuted()
    for (auto* executedMove : movesToNotify)
        Guard("before a move's view", [&] { _level.OnBeforeStartViewAction(*executedMove); });
    _level.UpdateViews();

    auto movesToShow = std::exchange(_movesToShow, {});
    for (auto* executedMove : movesToShow)
        _level.StartRoutine(Show(*executedMove));
}

// Called between the logic of a move and its view. Locks what the player must not use while the move is shown: the undo button, the stock
// or the table. Finish() releases it. Most follow-up moves take no locks of their own, because the player's move already locks enough for
// them.
void LevelMoves::OnLogicExecuted(BaseUserAction& move) {
    auto& shown = GetOrAddState(move);
    if (move.TakesOwnLocks()) {
        auto* undo = move.AsUndoAction();
        shown.locksUndo = move.ShouldAcquireUndoMutex() || (undo && undo->IsBlocking());
        if (shown.locksUndo)
            _level.UndoLock.Acquire();

        shown.locksStock = move.ShouldAcquireStockMutex();
        if (shown.locksStock)
            _level.stockViewController->Lock.Acquire();

        shown.locksTable = move.ShouldAcquireTableMutex();
        if (shown.locksTable)
            _level.levelTableViewController->Lock.Acquire();
    }

    if (move.NotifiesViews())
        _movesToNotify.push_back(&move);
}

// Shows a move whose logic has already run. Ends when its follow-up moves have been shown, too.
Routine LevelMoves::Show(BaseUserAction& move) {
    // Finish the move even if its view fails or the level ends meanwhile. Otherwise its locks would never be released, and routines that
    // wait for this move would wait forever.
    Finally finish([this, &move] { Finish(move); });

    if (move.VisualDelay > 0.0001f)
        co_await Seconds(move.VisualDelay);
    if (move.WaitOnParentViewFinished && move.Parent)
        co_await Until([this, &move] {
            auto* parent = Find(move.Parent);
            return !parent || parent->isViewFinished;
        });

    // Don't show a move that was undone before its view has started.
    if (!move.IsUndone) {
        auto view = MoveViews::Create(move, _level);
        if (view)
            co_await Guard("a move's view", std::move(*view));
    }

    Guard("the end of a move's view", [&] { move.OnViewEnded(_level.SolitaireEngine()); });
    GetOrAddState(move).isViewFinished = true;
    if (move.NotifiesViews())
        Guard("after a move's view", [&] { _level.OnAfterEndViewAction(move); });
    _level.UpdateViews();

    // Wait for the follow-up moves, except those that have never started: they will never finish.
    co_await Until([&move] {
        for (auto* child : move.AutoCompleteActions)
            if (child->IsStarted && !child->IsFinished)
                return false;
        return true;
    });
}

// Releases the locks of a move that has been shown. If it was a move of the player, the level may now be won or lost.
void LevelMoves::Finish(BaseUserAction& move) {
    move.Finish();
    auto shown = *Find(&move);
    std::erase_if(_running, [&](auto& other) { return other->move == &move; });
    std::erase(_topLevelMoves, &move);
    if (!_level.IsEnabled() || _level.Object().IsBeingDestroyed())
        return;  // the level screen is closing

    if (!_level.IsSettled())  // otherwise the player already has the unused power-ups back
        LevelModel::Instance().OnMoveFinished(_level.SolitaireEngine());
    LevelModel::Instance().Statistics.OnMoveFinished(_level.SolitaireEngine(), move);
    if (shown.locksUndo)
        _level.UndoLock.Release();
    if (shown.locksStock)
        _level.stockViewController->Lock.Release();
    if (shown.locksTable)
        _level.levelTableViewController->Lock.Release();

    if (!move.IsChildAction()) {
        Guard("the end of a move", [&] { _level.levelTableViewController->OnFinishViewAction(move); });
        _level.OnMoveFinished();
    }
}
