#include "Features/WalkingPath/WalkingPathModel.h"
#include "Players/Visit.h"

static bool GoToPond(SimulatedPlayer&) {
    auto& path = WalkingPathModel::Instance();
    if (path.HasUpdate())
        path.OnShown();
    if (path.IsUnlocked() && path.CanJoin()) {
        path.MarkAsShown();
        path.Join();
    }
    return false;
}

VISIT(WalkingPath, GoToPond)
