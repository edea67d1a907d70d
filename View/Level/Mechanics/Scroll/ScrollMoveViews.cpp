/*
 * Plays a scroll and its undo: each takes its target offset from the effect, turns the distance
 * still to go into a duration and passes both to ScrollTo().
 */
#include "GameMechanics/Mechanics/Scroll/ScrollLevelAction.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

// Starts to scroll the table, but doesn't wait until it has stopped.
static Routine ShowScroll(ScrollLevelAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    auto& animations = AnimationSettings::Instance();
    float offset = move.Effect.YOffset();
    float distance = std::abs(offset - table.ScrollOffset());
    // The cap shortens long ways: if the speed were 1000 and the cap 0.5, a distance of 800 would
    // take 0.5, not 0.8.
    table.ScrollTo(offset, std::min(distance / animations.scrollSpeed, animations.maxScrollDuration));
    co_return;
}
MOVE_VIEW(ScrollLevelAction, ShowScroll)

static Routine ShowScrollBack(ScrollUndoAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    float offset = move.Step.Effect.YOffset();
    float distance = std::abs(offset - table.ScrollOffset());
    // A third of the uncapped forward duration. No cap applies here, so the time keeps growing
    // with the distance.
    table.ScrollTo(offset, distance / AnimationSettings::Instance().scrollSpeed / 3);
    co_return;
}
MOVE_VIEW(ScrollUndoAction, ShowScrollBack)
