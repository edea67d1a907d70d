#include "View/Popup/StartLevelPopup/MomsGiftInfoPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/MomsGift/MomsGiftModel.h"
#include "Features/SuperCopter/SuperCopterModel.h"
#include "View/Popup/StartLevelPopup/StartLevelPopup.h"

COMPONENT(MomsGiftInfoPopup, Popup, checkImages, balloons, skinController, tier2Img, tier3Img, GoBack)

Ref<MomsGiftInfoPopup> MomsGiftInfoPopup::Show(const std::vector<RewardType>& selectedPowerUps) {
    auto popup = FromTemplate<MomsGiftInfoPopup>("UI/Popup/MomsGiftInfoPopup");
    popup->Initialize(selectedPowerUps);
    return popup;
}

// Explains Mom's Gift, a bonus for levels won in a row, and marks what the player has reached. During the event Golden Zeppelin
// (SuperCopter), the gift contains a zeppelin instead of a balloon.
void MomsGiftInfoPopup::Initialize(const std::vector<RewardType>& selectedPowerUps) {
    _selectedPowerUps = selectedPowerUps;

    for (size_t i = 0; i < checkImages.size(); ++i) {
        int wins = static_cast<int>(i) + 1;
        checkImages[i]->SetActive(MomsGiftModel::Instance().CurrentValue() == wins);
    }
    skinController->UpdateForNextLevel();

    if (SuperCopterModel::Instance().IsActivated()) {
        tier2Img->SetSprite("mom_gift_level_2_super");
        tier3Img->SetSprite("mom_gift_level_3_super");
        for (auto& balloon : balloons)
            balloon->SetSprite("streak_reward_super_copter");
    }
}

// Opens StartLevelPopup again. OnClose() can't do that, because OnClose() also runs when a level begins.
void MomsGiftInfoPopup::GoBack() {
    auto selectedPowerUps = std::move(_selectedPowerUps);
    Close();
    StartLevelPopup::Show({}, selectedPowerUps);
}
