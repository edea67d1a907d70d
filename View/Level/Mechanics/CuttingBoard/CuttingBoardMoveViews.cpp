#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoard.h"
#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoardAction.h"
#include "Services/Haptics/VibrationManager.h"
#include "View/Level/AreaViewRenderer.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
// Throws the card into the air, as if by the blow of the mallet.
void Toss(CardViewRenderer& view, FreeRandom& random) {
    auto card = view.SquashTarget();
    float highestScale = 1.1f + 0.2f * static_cast<float>(random.NextDouble());
    auto toss = Tween::Sequence().On(*card);
    toss.Append(Tween::Scale(card, highestScale, 0.2f));
    toss.Join(Tween::LocalRotate(card, {5, 5, 0}, 0.3f));
    toss.Append(Tween::Scale(card, 1, 0.2f));
    toss.Join(Tween::LocalRotate(card, {}, 0.2f));
}
}  // namespace

static Routine ShowShuffle(CuttingBoardAction& move, LevelViewController& level) {
    if (move.ShuffleInfos.empty())
        co_return;

    FreeRandom random;
    auto& table = *level.levelTableViewController;
    bool isVisible = move.CanBeSeen();
    if (isVisible) {
        co_await Seconds(0.15 * random.NextDouble());
        if (auto board = level.FindView<AreaViewRenderer>(move.CuttingBoard))
            board->StartTool();
        co_await Seconds(1.1);
        if (move.IsUndone)
            co_return;
        VibrationManager::Vibrate();
        level.ShakeCamera(0.4f);
    }

    table.UpdateSiblingIndexesOnReturn();
    for (auto& info : move.ShuffleInfos) {
        auto card = level.GetCardViewRenderer(info.MyCard->Id);
        bool isOnTable = card && table.IsOnTable(*card);  // the player may have played some of the cards meanwhile
        if (isVisible && isOnTable) {
            card->TurnFaceDownInstant();
            Toss(*card, random);
        }
    }
    if (isVisible)
        co_await Seconds(0.2);

    for (auto& info : move.ShuffleInfos)
        info.MyCard->IgnoreViewUpdates = false;
    co_await table.RevealOpenCards();
    co_await Seconds(0.4);
}
MOVE_VIEW(CuttingBoardAction, ShowShuffle)

static Routine ShowShuffleReturn(CuttingBoardUndoAction& move, LevelViewController& level) {
    if (move.Step.ShuffleInfos.empty())
        co_return;

    auto& table = *level.levelTableViewController;
    table.UpdateSiblingIndexesOnReturn();
    for (auto& info : move.Step.ShuffleInfos) {
        info.MyCard->IgnoreViewUpdates = false;
        auto view = level.GetCardViewRenderer(info.MyCard->Id);
        if (view && !info.MyCard->IsOpen())
            view->TurnFaceDown(0.25f, 0);
    }
    co_await table.RevealOpenCards();
}
MOVE_VIEW(CuttingBoardUndoAction, ShowShuffleReturn)
