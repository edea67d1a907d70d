#include "Model/VideoAds/VideoAdsModel.h"

#include "GameMechanics/Data/LevelJourneySettings.h"
#include "Model/ModelOrder.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Login/LoginMessages.h"

namespace {
// Placements that allow only a limited number of videos in a period.
struct Limit {
    VideoAdsPlacement placement;
    VideoAdPlacementWallet VideoAdsWallet::*counter;
    VideoAdPlacementSettings VideoAdsSettings::*settings;
};
constexpr Limit limits[] = {
    {VideoAdsPlacement::ExtraMoves, &VideoAdsWallet::ExtraCard, &VideoAdsSettings::extraCardSettings},
    {VideoAdsPlacement::StartLevelExtraCard, &VideoAdsWallet::PlayLevel, &VideoAdsSettings::startLevelExtraCard},
    {VideoAdsPlacement::RandomPowerUp, &VideoAdsWallet::RandomPowerUp, &VideoAdsSettings::randomPowerUp},
    {VideoAdsPlacement::CardMasterySave, &VideoAdsWallet::ExtraCoin, &VideoAdsSettings::cardMasterySave},
    {VideoAdsPlacement::ExtraLevelCoins, &VideoAdsWallet::ExtraCoin, &VideoAdsSettings::cardMasteryExtraLevel},
};

const Limit* FindLimit(VideoAdsPlacement placement) {
    for (auto& limit : limits)
        if (limit.placement == placement)
            return &limit;
    return nullptr;
}
}  // namespace

VideoAdsWallet& VideoAdsModel::VideoAdsWallet() const { return WalletModel::Instance().Wallet().VideoAdsWallet; }

bool VideoAdsModel::HasSkipIt() { return HasData() && WalletModel::Instance().SkipItAmount() > 0; }

bool VideoAdsModel::IsBonusLevelNext() { return ProgressionModel::Instance().NexLevel().UserDifficulty == LevelDifficulty::Bonus; }

void VideoAdsModel::Initialize(const LoginResponse& loginResponse, UserData&) {
    VideoAdsDynSettings = loginResponse.dynSett.platformSettings.videoAdsSettings;
    Enabled = VideoAdsDynSettings.enabledVideoAds;
    ExtraLevelCoins =
        std::make_unique<MultiPlacementRewardedAd>(VideoAdsPlacement::ExtraLevelCoins, VideoAdsDynSettings.cardMasteryExtraLevel.enabled);
    ExtraMoves = std::make_unique<MultiPlacementRewardedAd>(VideoAdsPlacement::ExtraMoves, VideoAdsDynSettings.extraCardSettings.enabled);
    ModelInitialized = true;
    Preload(ExtraLevelCoins.get());
}

void VideoAdsModel::Preload(MultiPlacementRewardedAd* ad) const {
    if (ModelInitialized && MobileAdsInitialized && Enabled)
        ad->Preload();
}

void VideoAdsModel::OnAdsInitialized() {
    MobileAdsInitialized = true;
    Preload(ExtraLevelCoins.get());
}

void VideoAdsModel::OnStartLevel() {
    Preload(ExtraLevelCoins.get());
    Preload(ExtraMoves.get());
}

void VideoAdsModel::OnLevelFinished(const LevelFinishedArgs&) { Preload(ExtraLevelCoins.get()); }

// Whether the game may offer a video at this placement. `ExtraLevelCoins` decides for all placements whether videos are enabled.
bool VideoAdsModel::CanUseVideoAd(VideoAdsPlacement placement) const {
    bool areVideosEnabled = Enabled && ExtraLevelCoins && ExtraLevelCoins->Enabled;
    bool canWatchOrSkip = MobileAdsInitialized || HasSkipIt();
    if (!areVideosEnabled || !canWatchOrSkip)
        return false;

    auto* limit = FindLimit(placement);
    return !limit || WalletModel::CanWatch(VideoAdsWallet().*limit->counter, VideoAdsDynSettings.*limit->settings);
}

bool VideoAdsModel::IsAnyAdPlacementReady() const {
    return HasSkipIt() || (ExtraLevelCoins && ExtraLevelCoins->IsReady()) || (ExtraMoves && ExtraMoves->IsReady());
}

bool VideoAdsModel::IsStartLevelExtraCardVideoAdEnabled() const {
    return !BonusRewardsModel::Instance().IsActive(RewardType::StartLevelExtraCard) && !IsBonusLevelNext() &&
           CanUseVideoAd(VideoAdsPlacement::StartLevelExtraCard) && IsAnyAdPlacementReady();
}

bool VideoAdsModel::IsRandomPowerUpVideoAdEnabled() const {
    return !IsBonusLevelNext() && CanUseVideoAd(VideoAdsPlacement::RandomPowerUp) && IsAnyAdPlacementReady();
}

bool VideoAdsModel::CanUseDailyCoinsVideoAd() const {
    return CanUseVideoAd(VideoAdsPlacement::DailyCoins) && (HasSkipIt() || ExtraLevelCoins->IsReady());
}

MultiPlacementRewardedAd* VideoAdsModel::GetNextRewardedAd() const {
    return ExtraLevelCoins && ExtraLevelCoins->IsReady() ? ExtraLevelCoins.get() : ExtraMoves.get();
}

// Counts a watched video, if the placement allows only some videos in a certain time.
void VideoAdsModel::OnVideoAdRewarded(VideoAdsPlacement placement) {
    // Videos after a won level aren't counted, although this placement has an entry among the limits: the entry says when it is unlocked.
    if (placement == VideoAdsPlacement::ExtraLevelCoins)
        return;

    auto* limit = FindLimit(placement);
    if (!limit)
        return;

    WalletModel::OnWatched(VideoAdsWallet().*limit->counter, VideoAdsDynSettings.*limit->settings);
    SaveState();
}

MODEL(VideoAdsModel)
