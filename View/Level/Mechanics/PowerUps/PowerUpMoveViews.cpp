#include "GameMechanics/Mechanics/PowerUps/BalloonPowerUpDeckCard.h"
#include "GameMechanics/Mechanics/PowerUps/MagnetPowerUpCard.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/PowerUps/MagnetPowerUpCardViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// A magnet is a power-up that pulls the tapped card off the table. Shows only the magnet. The move that plays the card shows how the card
// flies to the waste.
static Routine ShowMagnet(MagnetCardAction& move, LevelViewController& level) {
    auto card = level.GetCardViewRenderer(move.BaseCard.Id);
    if (!card)
        co_return;
    if (!move.Success()) {
        card->Refuse();
        co_return;
    }

    card->TurnFaceUp(0.25f, 0);
    auto magnet = level.FindView<MagnetPowerUpCardViewRenderer>(move.DeckCard);
    co_await magnet->AnimateMagnet(card, level.popHolder);

    // The card of the magnet is used up and hidden, but kept for an undo. It doesn't belong to the waste any more.
    if (magnet) {
        magnet->Object().SetParent(level.popHolder);
        magnet->Object().SetActive(false);
    }
}
MOVE_VIEW(MagnetCardAction, ShowMagnet)

// A balloon or a zeppelin is a power-up that takes the tapped card away. It leaves its own card, which drops off the screen. The next move
// (PropellerAction) shows how the balloon or zeppelin flies to the tapped card.
static Routine ShowBalloon(BalloonPowerUpAction& move, LevelViewController& level) {
    if (!move.Success()) {
        if (auto card = level.GetCardViewRenderer(move.BaseCard.Id))
            card->Refuse();
        co_return;
    }

    auto view = level.FindView<PowerUpCardViewRenderer>(move.DeckCard);
    view->HidePowerUpIcon();
    auto card = Ref<SceneObject>(view->Object());
    card->SetParent(level.popHolder);
    co_await Tween::LocalMoveY(card, -500, 1).Relative();
    if (card && !move.IsUndone)
        card->SetActive(false);
}
MOVE_VIEW(BalloonPowerUpAction, ShowBalloon)

// The card of the power-up rises back into its place.
static Routine ShowPowerUpReturn(PowerUpDeckCardUndo& move, LevelViewController& level) {
    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    auto view = level.FindView<PowerUpCardViewRenderer>(move.Step.DeckCard);
    view->ShowPowerUpIcon();
    view->StopMoving();

    auto card = Ref<SceneObject>(view->Object());
    card->SetParent(level.stockViewController->wasteCardHolder, Keep::LocalPose);
    card->SetActive(true);
    card->SetLocalScale(1);
    card->SetLocalRotation({});
    card->SetLocalPosition({0, -500});
    co_await Tween::LocalMove(card, {}, 1);
}
MOVE_VIEW(PowerUpDeckCardUndo, ShowPowerUpReturn)
