#include "View/Popup/StartLevelPopup/MomsGiftStartLevelController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/MomsGift/MomsGiftModel.h"
#include "Settings/Economy/MomsGiftSettings.h"
#include "Utility/Log.h"

COMPONENT(MomsGiftStartLevelController, Component, unlockLevel, progressLabel, progressHolder, lockHolder, btnInfo, progressSlider,
          momImage)

// Shows how far Mom's Gift, a bonus for levels won in a row, has grown, or which level unlocks it.
void MomsGiftStartLevelController::OnCreated() {
    auto& gift = MomsGiftModel::Instance();
    bool isUnlocked = gift.Unlocked();
    progressHolder->SetActive(isUnlocked);
    btnInfo->SetActive(isUnlocked);
    lockHolder->SetActive(!isUnlocked);

    // UnlockLevel is a number of won levels, so the next level after them is the first one with the gift.
    int firstLevelWithGift = MomsGiftSettings::Instance().UnlockLevel + 1;
    unlockLevel->SetParameter("level", std::to_string(firstLevelWithGift));
    if (isUnlocked)
        UpdateValue(gift.CurrentValue(), gift.MaxRewards());

    Object().SetActive(gift.MaxRewards() > 0);
}

void MomsGiftStartLevelController::UpdateValue(int currentValue, int maxValue) {
    progressSlider->SetValue(maxValue > 0 ? static_cast<float>(currentValue) / static_cast<float>(maxValue) : 0);
    progressLabel->SetText(Compose(currentValue, "/", maxValue));
}

void MomsGiftStartLevelController::UpdateLoseExpression() {
    if (momImage)
        momImage->SetSprite("moms_gift_lose_expression");
}
