#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/MagicArea/MagicArea.h"
#include "GameMechanics/Mechanics/MagicArea/MagicAreaAction.h"
#include "View/Level/AreaViewRenderer.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

// A mat (MagicArea) changes the ranks of the cards on it after some moves: a spoon comes and shakes spice onto the mat, and the ranks
// change while the spice covers them. A card that was played meanwhile also gets its new rank, on the waste.
static Routine ShowNewRanks(MagicAreaAction& move, LevelViewController& level) {
    if (move.PreviousRanks.empty())
        co_return;
    if (auto mat = level.FindView<AreaViewRenderer>(move.MagicArea))
        mat->StartTool();
    co_await Seconds(0.8);  // until the spoon has arrived

    for (auto& [card, previousRank] : move.PreviousRanks) {
        if (move.IsUndone)
            co_return;
        auto view = level.GetCardViewRenderer(card->Id);
        if (!view || !card->InTable())
            continue;
        SceneObject::FromTemplate("TableObjects/MagicAreaCardEffectView", view->SquashTarget());  // on the visible part of the card
        co_await NextFrame();  // the spice reaches one card after the other
    }
    co_await Seconds(0.6);
    if (move.IsUndone)
        co_return;

    for (auto& [card, previousRank] : move.PreviousRanks)
        if (auto view = level.GetCardViewRenderer(card->Id))
            view->TriggerDataRefresh();
}
MOVE_VIEW(MagicAreaAction, ShowNewRanks)

// Shows the old ranks again, one card after the other.
static Routine ShowOldRanks(MagicAreaUndoAction& move, LevelViewController& level) {
    for (auto& [card, previousRank] : move.Step.PreviousRanks) {
        auto view = level.GetCardViewRenderer(card->Id);
        if (!view)
            continue;

        view->TriggerDataRefresh();
        if (card->InTable()) {
            TweenExtensions::DOFullScale(view->SquashTarget(), {1, 1.1f, 1}, 0.06f, 0.06f);
            co_await Seconds(0.05);
        }
    }
}
MOVE_VIEW(MagicAreaUndoAction, ShowOldRanks)
