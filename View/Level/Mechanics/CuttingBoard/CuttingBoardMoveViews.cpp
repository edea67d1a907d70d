#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoard.h"
#include "GameMechanics/Mechanics/CuttingBoard/CuttingBoardAction.h"
#include "Services/Haptics/VibrationManager.h"
#include "View/Level/AreaViewRenderer.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
// Lets the card jump a bit and fall down again, as if by the blow of the mallet.
void Toss(CardViewRenderer& view, FreeRandom& random) {
    auto card = view.SquashTarget();
    float highestScale = 1.1f + 0.2f * static_cast<float>(random.NextDouble());
    auto toss = Tween::Sequence().On(*card);
    toss.Append(Tween::Scale(card, highestScale, 0.2f));
    toss.Join(Tween::LocalRotate(card, {5, 5, 0}, 0.3f));
    toss.Append(Tween::Scale(card, 1, 0.2f));
    toss.Join(Tween::LocalRotate(card, {}, 0.2f));
}

// Throws all shuffled cards into the air, face down. Leaves out cards that the player has played since the shuffle.
void TossCards(const CuttingBoardAction& shuffle, LevelViewController& level, FreeRandom& random) {
    for (auto& info : shuffle.ShuffleInfos) {
        auto card = level.GetCardViewRenderer(info.MyCard->Id);
        if (!card || !level.levelTableViewController->IsOnTable(*card))
            continue;
        card->TurnFaceDownInstant();
        Toss(*card, random);
    }
}
}  // namespace

// A mallet hits the cutting board: the cards on it fly up and come down in a new order. If no card covers another one, the order doesn't
// matter, and there is nothing to see.
static Routine ShowShuffle(CuttingBoardAction& shuffle, LevelViewController& level) {
    if (shuffle.ShuffleInfos.empty())
        co_return;

    FreeRandom random;
    bool isVisible = shuffle.CanBeSeen();
    if (isVisible) {
        co_await Seconds(0.15 * random.NextDouble());  // so that several mallets don't move exactly together
        if (auto board = level.FindView<AreaViewRenderer>(shuffle.CuttingBoard))
            board->StartTool();
        co_await Seconds(1.1);  // until the mallet hits the board
        if (shuffle.IsUndone)
            co_return;  // OnViewEnded() resets IgnoreViewUpdates
        VibrationManager::Vibrate();
        level.ShakeCamera(0.4f);
    }

    auto& table = *level.levelTableViewController;
    table.UpdateSiblingIndexesOnReturn();  // draws the cards in their new order
    if (isVisible) {
        TossCards(shuffle, level, random);
        co_await Seconds(0.2);
    }

    // Until now, the views of the cards weren't updated, so that they didn't show the new order before the blow.
    for (auto& info : shuffle.ShuffleInfos)
        info.MyCard->IgnoreViewUpdates = false;
    co_await table.RevealOpenCards();
    co_await Seconds(0.4);
}
MOVE_VIEW(CuttingBoardAction, ShowShuffle)

// Undoes a shuffle on the screen. The cards keep their places: only the order in which they lie on each other changes. Then turns covered
// cards face down, and open cards face up.
static Routine ShowUndoneShuffle(CuttingBoardUndoAction& undo, LevelViewController& level) {
    auto& shuffledCards = undo.Step.ShuffleInfos;
    if (shuffledCards.empty())
        co_return;

    auto& table = *level.levelTableViewController;
    table.UpdateSiblingIndexesOnReturn();  // draws the cards in their old order
    for (auto& info : shuffledCards) {
        auto& card = *info.MyCard;
        card.IgnoreViewUpdates = false;  // the shuffle may have been undone during its animation
        auto view = level.GetCardViewRenderer(card.Id);
        if (view && !card.IsOpen())
            view->TurnFaceDown(0.25f, 0);
    }
    co_await table.RevealOpenCards();
}
MOVE_VIEW(CuttingBoardUndoAction, ShowUndoneShuffle)
