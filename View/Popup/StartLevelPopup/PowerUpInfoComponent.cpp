#include "View/Popup/StartLevelPopup/PowerUpInfoComponent.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "Model/Wallet/WalletModel.h"

COMPONENT(PowerUpInfoComponent, Component, powerUpRewardType, tintColor, imgLock, contentHolder, canvasGroup, animDiff, animDelay)

void PowerUpInfoComponent::OnStarted() {
    if (!PowerUpDeckCard::TypeOf(powerUpRewardType))
        return Object().SetActive(false);
    auto* item = WalletModel::Instance().GetPowerUp(powerUpRewardType);
    imgLock->Object().SetActive(item && item->IsLocked());
    if (imgLock->Object().IsActiveSelf())
        ShowLock();
    canvasGroup->alpha = 0;
    TweenExtensions::DoGroupFade(canvasGroup, 1, 1).Delay(animDelay);
    auto place = Object().LocalPosition();
    Object().SetLocalPosition(place + Vector3(animDiff));
    Tween::LocalMove(Object(), place, 1).Delay(animDelay);
}

void PowerUpInfoComponent::ShowLock() {
    for (auto& graphic : contentHolder->FindAllInSubtree<Graphic>(true))
        graphic->colour = tintColor;
    Tween::ShakeRotation(imgLock->Object(), {0, 0, 20}, 0.6f, {.swings = 10, .stray = 90}).Delay(animDelay + 0.2f);
}
