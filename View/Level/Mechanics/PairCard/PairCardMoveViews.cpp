#include "GameMechanics/Mechanics/PairCard/PairCardAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/PairCard/PairCardViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
void PlaySound(const Card& card) {
    bool isCactus = card.SettingsInfo.PairCardType == PairCardType::Cactus;
    AudioManager::Instance().PlaySfx(isCactus ? "Level/cactus_play" : "Level/water_pot_play");
}

// Spins the card off the screen, past one of the upper corners.
Tween ThrowAway(CardViewRenderer& view, LevelViewController& level, bool isLeft) {
    view.DisableEventTrigger();
    view.Object().SetParent(level.popHolder);
    Tween::LocalRotate(view.Object(), {0, 0, 1080}, 0.5f, RotateMode::AddLocal);

    auto screen = level.popHolder->Size();
    float side = isLeft ? -1.0f : 1.0f;
    return Tween::LocalMove(view.Object(), {(screen.x / 2 + 100) * side, screen.y / 2 + 100, 0}, 0.5f);
}
}  // namespace

// A cactus and a watering can are cards that the player pairs by tapping one of them: it jumps onto the other one. A larger cactus appears
// there, and the watering can flies off the screen. If the cactus was already fully grown, both cards fly off.
static Routine ShowPairing(PairCardAction& move, LevelViewController& level) {
    auto tappedCard = level.GetCardViewRenderer(move.BaseCard.Id);
    if (!tappedCard)
        co_return;
    bool isPaired = move.HasUndo();  // false if there is no open card of the other kind
    if (!isPaired) {
        tappedCard->Refuse();
        co_return;
    }

    auto targetCard = level.GetCardViewRenderer(move.TargetCard->Id);
    tappedCard->StopShaking();
    tappedCard->DisableEventTrigger();
    targetCard->DisableEventTrigger();
    PlaySound(move.BaseCard);
    level.PlayCardEffect(*tappedCard);  // a burst where the card lies
    bool jumpsLeft = targetCard->Object().Position().x < tappedCard->Object().Position().x;
    targetCard->Object().MoveToFront();
    tappedCard->Object().MoveToFront();
    co_await tappedCard->JumpCard(targetCard->Object().Parent(), targetCard->Object().LocalPosition(),
                                  move.TargetCard->GetSettings().rotation, /*isLocalJump=*/true, /*hasJumpPower=*/false);
    if (move.IsUndone)
        co_return;

    PlaySound(*move.TargetCard);
    Tween throwing;
    bool hasGrown = move.NewCactusCard;
    if (hasGrown) {
        level.GetCardViewRenderer(move.CactusCard->Id)->Object().SetActive(false);
        if (auto newCactus = level.levelTableViewController->ShowCard(*move.NewCactusCard, move))
            newCactus->Object().Get<PairCardViewRenderer>()->AnimateImageScale();
        throwing = ThrowAway(*level.GetCardViewRenderer(move.WaterPot->Id), level, /*isLeft=*/jumpsLeft);
    } else {
        ThrowAway(*tappedCard, level, /*isLeft=*/jumpsLeft);  // flies on in the direction of its jump
        throwing = ThrowAway(*targetCard, level, /*isLeft=*/!jumpsLeft);
    }
    co_await level.levelTableViewController->RevealOpenCards();
    co_await throwing;
    if (move.IsUndone)
        co_return;
    for (auto* card : {&move.BaseCard, move.TargetCard})
        level.GetCardViewRenderer(card->Id)->Object().SetActive(false);
}
MOVE_VIEW(PairCardAction, ShowPairing)

// Removes the larger cactus. The old cactus and the watering can jump back to their places.
static Routine ShowPairingReturn(UndoPairCardAction& move, LevelViewController& level) {
    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    auto& table = *level.levelTableViewController;
    if (auto* newCactus = move.Step.NewCactusCard)
        table.RemoveCard(*newCactus);
    table.TurnCardsFaceDown(move.Step.BaseCardBlocked);
    table.TurnCardsFaceDown(move.Step.TargetCardBlocked);

    Tween lastJump;
    for (auto* card : {move.Step.TargetCard, &move.Step.BaseCard}) {
        auto view = level.GetCardViewRenderer(card->Id);
        if (!view)
            continue;
        view->StopMoving();
        view->Object().SetActive(true);
        view->UpdateAlpha(1);
        view->Object().Get<PairCardViewRenderer>()->AnimateImageScale();

        auto position = card->GetPosition();
        auto rotation = card->GetSettings().rotation;
        bool isAtItsPlace = view->Object().Parent() == view->Owner() && (view->Object().LocalPosition() - position).Length() < 1e-5f;
        if (!isAtItsPlace)
            lastJump = view->JumpCard(view->Owner(), position, rotation, /*isLocalJump=*/true, /*hasJumpPower=*/true);
    }
    co_await lastJump;

    table.UpdateSiblingIndexesOnReturn();
    for (auto* card : {move.Step.TargetCard, &move.Step.BaseCard}) {
        auto view = level.GetCardViewRenderer(card->Id);
        if (view && card->InTable())
            view->EnableEventTrigger();
    }

    // If the player had paired the cards very quickly, one of them may not have turned face up before. It must do so now.
    co_await table.RevealOpenCards();
}
MOVE_VIEW(UndoPairCardAction, ShowPairingReturn)
