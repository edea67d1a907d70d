#include "GameMechanics/Mechanics/PowerUps/BalloonPowerUpDeckCard.h"
#include "GameMechanics/Mechanics/PowerUps/MagnetPowerUpCard.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/PowerUps/MagnetPowerUpCardViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// Shows only the magnet. The move that plays the card shows how the card flies to the waste.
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
    co_await magnet->Pull(card, level.popHolder);
    if (magnet) {
        magnet->Object().SetParent(level.popHolder);
        magnet->Object().SetActive(false);
    }
}
MOVE_VIEW(MagnetCardAction, ShowMagnet)

// The card of the power-up, now without its balloon, drops off the screen. The move of the copter (PropellerAction) shows the rest.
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
