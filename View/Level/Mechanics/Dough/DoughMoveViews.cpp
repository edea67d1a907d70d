#include "GameMechanics/Mechanics/Dough/DoughAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Mechanics/Dough/DoughViewRenderer.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
// Moves the cards to where the dough has pulled them.
void MoveCards(DoughAction& step, LevelViewController& level, float duration) {
    for (auto& info : step.ShuffleInfos) {
        auto* card = info.MyCard;
        auto view = level.GetCardViewRenderer(card->Id);
        if (!view || !card->InTable())
            continue;

        card->IgnoreViewUpdates = false;
        if (!card->IsOpen())
            view->TurnFaceDown(0.25f, 0);
        view->StopMoving();  // the card may still have been flying back to the table
        Tween::Scale(view->Object(), 1, duration);
        Tween::LocalRotate(view->Object(), card->GetSettings().rotation, duration);
        Tween::LocalMove(view->Object(), card->GetPosition(), duration);
    }
}
}  // namespace

static Routine ShowDough(DoughAction& move, LevelViewController& level) {
    if (move.ShuffleInfos.empty())
        co_return;

    Guard("a dough's view", [&] {
        constexpr float Duration = 0.8f;
        if (auto dough = level.FindView<DoughViewRenderer>(move.MyDough)) {
            dough->AnimateSize(Duration);
            bool isFullSize = move.MyDough.RetreatSize == 0;
            if (isFullSize)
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
