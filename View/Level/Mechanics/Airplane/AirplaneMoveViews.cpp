#include "GameMechanics/Mechanics/Airplane/AirplaneEffectAction.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Airplane/AirplaneLevelEffectView.h"
#include "View/Level/Moves/MoveViews.h"

// Lets a plane fly to its next runway, or off the screen. Does nothing if the plane waits where it is. Doesn't wait for the flight, because
// the player goes on playing meanwhile.
static Routine ShowAirplane(AirplaneEffectAction& move, LevelViewController& level) {
    if (move.NewCard || move.HasLeft) {
        auto sky = level.FindPart<AirplaneLevelEffectView>();
        sky->Send(move.AirplaneCardEffect, move.OriginalCard, move.NewCard, /*isTakenBack=*/false);
    }
    co_return;
}
MOVE_VIEW(AirplaneEffectAction, ShowAirplane)

// Lets the plane fly back to the runway from which it came.
static Routine ShowAirplaneReturn(AirplaneEffectUndoAction& move, LevelViewController& level) {
    auto& step = move.Step;
    if (step.NewCard || step.HasLeft) {
        auto sky = level.FindPart<AirplaneLevelEffectView>();
        sky->Send(step.AirplaneCardEffect, step.NewCard, step.OriginalCard, /*isTakenBack=*/true);
    }
    co_return;
}
MOVE_VIEW(AirplaneEffectUndoAction, ShowAirplaneReturn)
