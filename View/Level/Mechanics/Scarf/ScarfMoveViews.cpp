#include "GameMechanics/Mechanics/Scarf/ScarfCardAction.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

// Only shows that a tap was refused. The move that plays the card shows everything else.
static Routine ShowScarf(ScarfCardAction& move, LevelViewController& level) {
    if (move.Success())
        co_return;
    if (auto view = level.GetCardViewRenderer(move.BaseCard.Id))
        view->ShakeCard(0.4f, 10, 95);
}
MOVE_VIEW(ScarfCardAction, ShowScarf)
