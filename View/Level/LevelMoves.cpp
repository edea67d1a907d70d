#include "View/Level/LevelMoves.h"

#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
// Of what follows from other moves the views hear only when a card takes a way of its own.
bool IsToldToViews(BaseUserAction& move) {
    if (!move.IsChildAction())
        return true;
    if (move.AsCardAction())
        return move.Forced;
    auto* undo = dynamic_cast<ReturnCardToTable*>(&move);
    return undo && (undo->Target == PlaceCardTarget::Outside || undo->Target == PlaceCardTarget::SpecificTarget);
}
}  // namespace

LevelMoves::Shown* LevelMoves::Find(const BaseUserAction* move) {
    for (auto& shown : _running)
        if (shown->move == move)
            return shown.get();
    return nullptr;
}

LevelMoves::Shown& LevelMoves::StateOf(BaseUserAction& move) {
    if (auto* known = Find(&move))
        return *known;
    return *_running.emplace_back(std::make_unique<Shown>(Shown{&move}));
}

void LevelMoves::ExecuteUserAction(BaseUserAction& move) {
    if (!move.IsChildAction() && _level.IsSettled()) {
        move.Finish();
        return;
    }
    ++_depth;
    bool isNew = move.RunLogic(*this, _level.SolitaireEngine());
    --_depth;
    if (isNew) {
        StateOf(move);
        _ready.push_back(&move);
        if (!move.IsChildAction())
            _top.push_back(&move);
    }
    if (_depth > 0)
        return;
    for (auto* ready : std::exchange(_ready, {}))
        _level.StartRoutine(Show(*ready));
}

void LevelMoves::OnLogicExecuted(BaseUserAction& move) {
    auto& shown = StateOf(move);
    if (!move.IsChildAction()) {
        auto lock = [](bool wanted, bool& holds, ViewLock& lock) {
            if (wanted) {
                holds = true;
                lock.Acquire();
            }
        };
        auto* undo = move.AsUndoAction();
        lock(move.ShouldAcquireUndoMutex() || (undo && undo->IsBlocking()), shown.locksUndo, _level.undoViewController->Lock);
        lock(move.ShouldAcquireStockMutex(), shown.locksStock, _level.stockViewController->Lock);
        lock(move.ShouldAcquireTableMutex(), shown.locksTable, _level.levelTableViewController->Lock);
    }
    if (IsToldToViews(move))
        Guard("before a move's view", [&] { _level.OnBeforeStartViewAction(move); });
}

Routine LevelMoves::Show(BaseUserAction& move) {
    // Also when something fails or the level ends in between: no lock stays, and whoever waits for this move goes on.
    Finally finish([this, &move] { Finish(move); });

    if (move.VisualDelay > 0.0001f)
        co_await Seconds(move.VisualDelay);
    if (move.WaitOnParentViewFinished && move.Parent)
        co_await Until([this, &move] {
            auto* parent = Find(move.Parent);
            return !parent || parent->isViewFinished;
        });

    if (auto view = MoveViews::Create(move, _level))
        co_await Guard("a move's view", std::move(*view));
    Guard("the end of a move's view", [&] { move.OnViewEnded(_level.SolitaireEngine()); });
    StateOf(move).isViewFinished = true;
    if (IsToldToViews(move))
        Guard("after a move's view", [&] { _level.OnAfterEndViewAction(move); });

    // Only what has begun can end.
    co_await Until([&move] {
        for (auto* child : move.AutoCompleteActions)
            if (child->IsStarted && !child->IsFinished)
                return false;
        return true;
    });
}

void LevelMoves::Finish(BaseUserAction& move) {
    move.Finish();
    auto shown = *Find(&move);
    std::erase_if(_running, [&](auto& other) { return other->move == &move; });
    std::erase(_top, &move);
    if (!_level.IsEnabled())
        return;  // the level screen is going
    if (shown.locksUndo)
        _level.undoViewController->Lock.Release();
    if (shown.locksStock)
        _level.stockViewController->Lock.Release();
    if (shown.locksTable)
        _level.levelTableViewController->Lock.Release();
    if (!move.IsChildAction()) {
        Guard("the end of a move", [&] { _level.levelTableViewController->OnFinishViewAction(move); });
        _level.OnMoveFinished();
    }
}
