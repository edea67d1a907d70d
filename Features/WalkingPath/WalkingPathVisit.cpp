#include "Features/WalkingPath/WalkingPathModel.h"
#include "Players/Visit.h"

// A simulated player looks at the result of the last round, and starts a run if possible. The run itself is played in levels. Always
// returns false, because there is nothing more to do on the home screen.
static bool GoToPond(SimulatedPlayer&) {
    auto& path = WalkingPathModel::Instance();
    if (path.HasUpdate())
        path.OnShown();  // the player has seen the last round
    if (path.IsUnlocked() && path.CanJoin()) {
        path.MarkAsShown();  // the player has seen the invitation
        path.Join();
    }
    return false;
}

VISIT(WalkingPath, GoToPond)
