#include "View/Shop/DailyCoinRenderer.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/Daily/DailyCoinsModel.h"
#include "Model/VideoAds/VideoAdsModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/VideoAds/VideoOffer.h"

COMPONENT(DailyCoinRenderer, Component, coinLabel, timerLabel, claimButton, timer, videoAdIcon, OnClaimClicked)

void DailyCoinRenderer::Initialize(Ref<RewardHeader> header) {
    _header = header;
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &DailyCoinRenderer::Refresh);
    DailyCoinsModel::Instance().ModelUpdated.Subscribe(*this, &DailyCoinRenderer::Refresh);
    Refresh();
}

// Shows the free coins of the day with a button, or the time until the next ones. The picture on the button shows whether the player must
// watch a video for them.
void DailyCoinRenderer::Refresh() {
    auto& coins = DailyCoinsModel::Instance();
    coinLabel->SetText(ShopUtil::GetCoinAmountLabel(coins.Reward().Amount));
    claimButton->SetActive(coins.CanClaim());
    timer->SetActive(!coins.CanClaim());
    timerLabel->SetText(TimeUtil::GetRemainingTimeFormattedString(coins.NextClaimTimestamp()));

    if (coins.ShouldWatchAd())
        videoAdIcon->UpdateImage();
    else
        videoAdIcon->myImage->SetSprite("coin");
}

void DailyCoinRenderer::OnClaimClicked() { _header->StartRoutine(Claim(_header)); }

// Gives the free coins of the day to the player, after a video if necessary. Runs as a routine of the header and not of this row, because
// the shop may replace its rows while the player watches the video.
Routine DailyCoinRenderer::Claim(Ref<RewardHeader> header) {
    auto& coins = DailyCoinsModel::Instance();
    if (coins.ShouldWatchAd()) {
        if (!VideoAdsModel::Instance().CanUseDailyCoinsVideoAd()) {
            Toast::ShowTerm("video_ad_failed_load");
            co_return;
        }
        bool isRewarded = co_await VideoOffer::EarnReward(VideoAdsPlacement::DailyCoins, RewardSource::DailyCoins);
        if (!isRewarded)
            co_return;
    }

    if (!coins.CanClaim())
        co_return;

    auto reward = coins.Reward();
    coins.Claim();
    RewardsPopup::Show({reward}, header, {.term = "Shop/daily_gift", .animate = false});
}
