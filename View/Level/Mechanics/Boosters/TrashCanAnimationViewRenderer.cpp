#include "View/Level/Mechanics/Boosters/TrashCanAnimationViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Cards/CardAnimations.h"

COMPONENT(TrashCanAnimationViewRenderer, Component, trashCover, entryPoint)

Routine TrashCanAnimationViewRenderer::FlyIn(float screenHeight) {
    _closedCoverPosition = trashCover->LocalPosition();
    Object().SetLocalPosition({0, -screenHeight});
    StartRoutine(Open());
    AudioManager::Instance().PlaySfx("Level/booster_move_in");
    co_await Tween::LocalMove(Object(), {0, -screenHeight / 2}, 0.3f);
}

Routine TrashCanAnimationViewRenderer::Open() {
    AudioManager::Instance().PlaySfx("Level/trash_can");
    co_await Seconds(0.3);
    Tween::LocalMove(trashCover, _closedCoverPosition + Vector3(-100, 5), 0.5f);
    co_await Tween::LocalRotate(trashCover, {0, 0, 90}, 0.4f);
}

// Lets the card fly to the bin and fall in. The bin is the card's parent while the card falls in. The caller must move the card to another
// parent before the bin is destroyed.
Routine TrashCanAnimationViewRenderer::Swallow(Ref<CardViewRenderer> card) {
    co_await CardAnimations::MoveCardFromTableToWasteAnimation(*card, entryPoint);
    if (card)
        co_await Tween::LocalMoveY(card->Object(), -card->Object().Size().y, 0.15f).Ease(Ease::InQuad);
}

Routine TrashCanAnimationViewRenderer::FlyOut(float screenHeight) {
    AudioManager::Instance().PlaySfx("Level/booster_move_out");
    Tween::LocalMove(trashCover, _closedCoverPosition, 0.3f);
    Tween::LocalRotate(trashCover, {}, 0.3f);
    co_await Tween::LocalMove(Object(), {0, -screenHeight}, 0.6f).Ease(Ease::InQuad);
}
