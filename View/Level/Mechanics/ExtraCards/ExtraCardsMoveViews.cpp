#include "GameMechanics/Mechanics/ExtraCards/ExtraCardAction.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Utility/Random/Random.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

// A bundle of extra cards opens by itself when nothing covers it any more. It moves to the middle of the screen, its cards fly into the
// stock, and the empty bundle disappears.
static Routine ShowExtraCards(ExtraCardAction& move, LevelViewController& level) {
    bool isOpened = move.Success();  // false if another move had already opened the bundle
    auto view = isOpened ? level.GetCardViewRenderer(move.BaseCard.Id) : Ref<CardViewRenderer>();
    if (!view)
        co_return;
    // A random delay, so that several bundles don't open at the same moment.
    co_await Seconds(0.3 + FreeRandom().Range(0, 100) * 0.001);
    if (move.IsUndone)
        co_return;

    AudioManager::Instance().PlaySfx("Level/extra_card_reveal");
    VibrationManager::Vibrate();
    auto& bundle = view->Object();
    bundle.SetParent(level.popHolder);
    Tween::LocalMove(bundle, {}, 0.4f);
    Tween::LocalRotate(bundle, {}, 0.4f);
    auto growing = Tween::Scale(bundle, 1.55f, 0.4f);
    co_await level.levelTableViewController->RevealOpenCards();
    co_await growing;

    auto& stock = *level.stockViewController;
    Tween lastFlight;
    for (auto* card : move.StockCards) {
        if (move.IsUndone || !view)
            co_return;
        lastFlight = stock.AddNewCardToStock(*card, view->Object().Position());
        co_await Seconds(0.1);
    }
    if (move.IsUndone || !view)
        co_return;

    view->DoAlphaAnimation(/*endValue=*/0, /*duration=*/0.4f, /*initialValue=*/1, /*delay=*/0);
    co_await Tween::LocalRotate(view->Object(), {0, 0, 360}, 0.4f, RotateMode::AddLocal);
    if (view && !move.IsUndone)
        view->Object().SetActive(false);
    co_await lastFlight;
}
MOVE_VIEW(ExtraCardAction, ShowExtraCards)

// The cards fly from the stock back to the place of the bundle, while the bundle itself returns there.
static Routine ShowExtraCardsReturn(ExtraCardUndoAction& move, LevelViewController& level) {
    auto& card = move.Step.BaseCard;
    auto view = level.GetCardViewRenderer(card.Id);
    if (!view)
        co_return;

    auto& cardsBelow = move.Step.BlockingCards;
    level.levelTableViewController->TurnCardsFaceDown(cardsBelow);
    auto bundlePosition = view->Owner()->ToWorld(card.GetPosition());
    for (auto* stockCard : move.Step.StockCards)
        level.stockViewController->RemoveCardFromStock(*stockCard, bundlePosition);

    auto& bundle = view->Object();
    Tween::KillAll(bundle);
    bundle.SetActive(true);
    view->DoAlphaAnimation(/*endValue=*/1, /*duration=*/0.4f, /*initialValue=*/0, /*delay=*/0);
    auto jump =
        view->JumpCard(view->Owner(), card.GetPosition(), card.GetSettings().rotation, /*isLocalJump=*/true, /*hasJumpPower=*/false);
    level.levelTableViewController->UpdateSiblingIndexesOnReturn();
    co_await jump;
}
MOVE_VIEW(ExtraCardUndoAction, ShowExtraCardsReturn)
