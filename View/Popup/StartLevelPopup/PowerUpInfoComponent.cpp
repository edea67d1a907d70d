#include "View/Popup/StartLevelPopup/PowerUpInfoComponent.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "Model/Wallet/WalletModel.h"

COMPONENT(PowerUpInfoComponent, Component, powerUpRewardType, tintColor, imgLock, contentHolder, canvasGroup, animDiff, animDelay)

// Lets the explanation of a power-up slide in. It has a lock if the player hasn't unlocked the power-up yet.
void PowerUpInfoComponent::OnStarted() {
    bool existsInThisVersion = PowerUpDeckCard::TypeOf(powerUpRewardType).has_value();
    if (!existsInThisVersion) {
        Object().SetActive(false);
        return;
    }

    auto* item = WalletModel::Instance().GetPowerUp(powerUpRewardType);
    bool isLocked = item && item->IsLocked();
    imgLock->Object().SetActive(isLocked);
    if (isLocked)
        ShowLock();

    canvasGroup->alpha = 0;
    TweenExtensions::DoGroupFade(canvasGroup, 1, 1).Delay(animDelay);

    auto finalPosition = Object().LocalPosition();
    Object().SetLocalPosition(finalPosition + Vector3(animDiff));
    Tween::LocalMove(Object(), finalPosition, 1).Delay(animDelay);
}

// Makes the explanation dark, and shakes the lock when it appears.
void PowerUpInfoComponent::ShowLock() {
    for (auto& graphic : contentHolder->FindAllInSubtree<Graphic>(true))
        graphic->colour = tintColor;
    Tween::ShakeRotation(imgLock->Object(), {0, 0, 20}, 0.6f, {.swings = 10, .randomness = 90}).Delay(animDelay + 0.2f);
}
