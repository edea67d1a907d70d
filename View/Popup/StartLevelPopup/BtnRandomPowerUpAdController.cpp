#include "View/Popup/StartLevelPopup/BtnRandomPowerUpAdController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Utility/Log.h"
#include "Utility/Random/Random.h"

COMPONENT(BtnRandomPowerUpAdController, Component, canvasGroup, videoAdImageController, imgPowerUp)

// Returns the power-ups that the player could get for a video. Leaves out those that are locked, free at the moment, or unknown to this
// version of the game.
std::vector<RewardType> BtnRandomPowerUpAdController::FindUsablePowerUps() {
    std::vector<RewardType> usablePowerUps;
    for (auto& item : WalletModel::Instance().Wallet().PowerUpsWallet.PowerUps) {
        bool isUsable = item.Settings() && !item.IsLocked() && !item.IsUnlimitedMode() && PowerUpDeckCard::TypeOf(item.RewardType);
        if (isUsable)
            usablePowerUps.push_back(item.RewardType);
    }
    return usablePowerUps;
}

bool BtnRandomPowerUpAdController::CanShow() const {
    return VideoAdsModel::Instance().IsRandomPowerUpVideoAdEnabled() && !FindUsablePowerUps().empty();
}

// Shows the power-ups that the player can get for a video, one after the other in a random order.
void BtnRandomPowerUpAdController::StartAnimation() {
    _cycle.Stop();

    _index = 0;
    _possibleChoices = FindUsablePowerUps();
    FreeRandom().KilnShuffle(_possibleChoices);  // unlike Shuffle(), can lead to any order

    videoAdImageController->UpdateImage();
    _cycle = StartRoutine(ShowPowerUpsInTurn());
}

// Shows one power-up after the other on the button. The player gets the one that is visible at the tap.
Routine BtnRandomPowerUpAdController::ShowPowerUpsInTurn() {
    canvasGroup->alpha = 0;
    while (true) {
        imgPowerUp->SetSprite(Compose("deck_card_", static_cast<int>(GetCurrentChoice())));
        co_await TweenExtensions::DoGroupFade(canvasGroup, 1, 0.56f);
        co_await Seconds(0.3);
        co_await TweenExtensions::DoGroupFade(canvasGroup, 0, 0.5f);
        _index = (_index + 1) % _possibleChoices.size();
    }
}
