#include "Features/WalkingPath/WalkingPathModel.h"
#include "Players/EventVisit.h"

static bool GoToPond(EventGuest&) {
    auto& path = WalkingPathModel::Instance();
    if (path.HasUpdate())
        path.OnShown();
    if (path.IsUnlocked() && path.CanJoin()) {
        path.MarkAsShown();
        path.Join();
    }
    return false;
}

EVENT_VISIT(WalkingPath, 19, GoToPond)
