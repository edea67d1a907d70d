#include "GameMechanics/Mechanics/Dough/DoughAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Mechanics/Dough/DoughViewRenderer.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
// Moves the cards on the dough along with it. Cards that are covered now turn face down.
void MoveCards(DoughAction& step, LevelViewController& level, float duration) {
    auto& movedCards = step.ShuffleInfos;
    for (auto& info : movedCards) {
        auto* card = info.MyCard;
        auto view = level.GetCardViewRenderer(card->Id);
        if (!view || !card->InTable())
            continue;

        card->IgnoreViewUpdates = false;  // the move had set it, so that the view waits for this animation
        if (!card->IsOpen())
            view->TurnFaceDown(0.25f, 0);
        view->StopMoving();  // the card may still have been flying back to the table
        Tween::Scale(view->Object(), 1, duration);
        Tween::LocalRotate(view->Object(), card->GetSettings().rotation, duration);
        Tween::LocalMove(view->Object(), card->GetPosition(), duration);
    }
}
}  // namespace

// With each move of the player, the dough below some cards shrinks by a step and pulls them together. After some steps, a rolling pin rolls
// it out to its full size again.
static Routine ShowDough(DoughAction& move, LevelViewController& level) {
    bool hasMovedCards = !move.ShuffleInfos.empty();
    if (!hasMovedCards)
        co_return;

    Guard("a dough's view", [&] {
        constexpr float Duration = 0.8f;
        if (auto dough = level.FindView<DoughViewRenderer>(move.MyDough)) {
            dough->AnimateSize(Duration);
            bool isFullSizeAgain = move.MyDough.RetreatSize == 0;
            if (isFullSizeAgain)
                dough->StartRollingPin();
        }
        AudioManager::Instance().PlaySfx("Level/dough_retreat");
        MoveCards(move, level, Duration);
    });
    co_await Seconds(0.4);
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(DoughAction, ShowDough)

static Routine ShowDoughReturn(DoughUndoCardAction& move, LevelViewController& level) {
    if (auto dough = level.FindView<DoughViewRenderer>(move.Step.MyDough))
        dough->AnimateSize(0.4f);
    MoveCards(move.Step, level, 0.4f);
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(DoughUndoCardAction, ShowDoughReturn)
