#include "View/Level/BuyMovesAdController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Controllers/LevelStatsController.h"
#include "GameMechanics/Data/RewardType.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "View/Level/BuyMovesController.h"
#include "View/Level/LevelViewController.h"
#include "View/VideoAds/VideoOffer.h"

COMPONENT(BuyMovesAdController, LevelPart, videoAdImageController, extraCardsAmountController, OnClick)

void BuyMovesAdController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    Object().SetActive(false);
}

bool BuyMovesAdController::ShouldShow() const {
    auto& videos = VideoAdsModel::Instance();
    return !TriggeredVideoAd && _levelViewController->FindPart<BuyMovesController>()->ShouldShow() &&
           WalletModel::Instance().Wallet().ExtraMoves.Amount <= 0 && videos.CanUseVideoAd(VideoAdsPlacement::ExtraMoves) &&
           videos.IsAnyAdPlacementReady();
}

void BuyMovesAdController::UpdateView() {
    bool shouldShow = ShouldShow();
    Object().SetActive(shouldShow);
    if (!shouldShow)
        return;
    videoAdImageController->UpdateImage();
    extraCardsAmountController->SetAmount(_levelViewController->SolitaireEngine().Context.prices.VideoAdExtraCards, false);
}

void BuyMovesAdController::OnClick() {
    if (!_levelViewController->FindPart<BuyMovesController>()->AcceptTap(videoAdImageController->Object()))
        return;
    VibrationManager::Vibrate();
    _levelViewController->StartRoutine(PlayVideo(*this, _levelViewController));
}

// A routine of the level screen, not of this button: the button may be hidden while the video plays, and that would stop its routines.
Routine BuyMovesAdController::PlayVideo(Ref<BuyMovesAdController> button, Ref<LevelViewController> level) {
    auto& videos = VideoAdsModel::Instance();
    // The first videos that the player watches for extra cards bring two cards that match the table, later ones only one.
    bool isBetter =
        videos.VideoAdsDynSettings.extraCardSettings.numberOfTrialsInitial > 0 && !videos.VideoAdsWallet().ExtraCard.InitialUsed;
    if (!co_await VideoOffer::Take(VideoAdsPlacement::ExtraMoves, RewardSource::BuyExtraCard) || !level || level->IsSettled())
        co_return;
    button->TriggeredVideoAd = true;
    auto& engine = level->SolitaireEngine();
    AudioManager::Instance().PlaySfx("Level/buy_extra_cards");
    auto cards = engine.StockController.BuyCardsVideoAd(isBetter ? 2 : 1);
    engine.Rule<LevelStatsController>().LogCurrency(RewardType::ExtraCard, 1, LevelPayment::Unlimited);
    level->stockViewController->OnBoughtCards(cards);
}
