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

// This button offers extra cards for a video, beside the button that sells them. It appears once in a level, only if the player owns no
// pack of extra cards and a video is ready.
bool BuyMovesAdController::ShouldShow() const {
    if (TriggeredVideoAd || !_levelViewController->FindPart<BuyMovesController>()->ShouldShow())
        return false;
    bool ownsExtraCards = WalletModel::Instance().Wallet().ExtraMoves.Amount > 0;
    if (ownsExtraCards)
        return false;

    auto& videos = VideoAdsModel::Instance();
    return videos.CanUseVideoAd(VideoAdsPlacement::ExtraMoves) && videos.IsAnyAdPlacementReady();
}

// Shows the button, with the number of cards that the video brings, or hides it.
void BuyMovesAdController::UpdateView() {
    bool shouldShow = ShouldShow();
    Object().SetActive(shouldShow);
    if (!shouldShow)
        return;

    videoAdImageController->UpdateImage();
    int cardCount = _levelViewController->SolitaireEngine().Context.prices.VideoAdExtraCards;
    extraCardsAmountController->SetAmount(cardCount, /*showWildcard=*/false);
}

void BuyMovesAdController::OnClick() {
    bool isAccepted = _levelViewController->FindPart<BuyMovesController>()->AcceptTap(videoAdImageController->Object());
    if (!isAccepted)
        return;
    VibrationManager::Vibrate();
    _levelViewController->StartRoutine(PlayVideo(*this, _levelViewController));
}

// Adds extra cards to the stock when the player has watched the video to its end. This is a routine of the level screen, not of this
// button: the button may be hidden while the video plays, and that would stop its routines.
Routine BuyMovesAdController::PlayVideo(Ref<BuyMovesAdController> button, Ref<LevelViewController> level) {
    // The first few videos bring two cards that match the table, later ones only one. InitialUsed is true after the first few.
    auto& videos = VideoAdsModel::Instance();
    bool areFirstVideosBetter = videos.VideoAdsDynSettings.extraCardSettings.numberOfTrialsInitial > 0;
    bool isFirstVideo = areFirstVideosBetter && !videos.VideoAdsWallet().ExtraCard.InitialUsed;
    int matchingCards = isFirstVideo ? 2 : 1;

    bool isWatched = co_await VideoOffer::EarnReward(VideoAdsPlacement::ExtraMoves, RewardSource::BuyExtraCard);
    if (!isWatched || !level || level->IsSettled())
        co_return;

    button->TriggeredVideoAd = true;
    AudioManager::Instance().PlaySfx("Level/buy_extra_cards");
    auto& engine = level->SolitaireEngine();
    auto cards = engine.StockController.BuyCardsVideoAd(matchingCards);
    constexpr int Packs = 1;  // the statistics count packs of extra cards, not the cards in them
    constexpr auto Free = LevelPayment::Unlimited;  // costs neither coins nor a pack that the player owns
    engine.Rule<LevelStatsController>().LogCurrency(RewardType::ExtraCard, Packs, Free);
    level->stockViewController->OnBoughtCards(cards);
}
