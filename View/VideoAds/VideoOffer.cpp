#include "View/VideoAds/VideoOffer.h"

#include "Model/VideoAds/VideoAdsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "View/Common/Toast.h"

// Shows a video for which the player gets something. If the player owns a skip-it, uses that up instead. Returns false if the player gets
// nothing.
Answer<bool> VideoOffer::EarnReward(VideoAdsPlacement placement, RewardSource source) {
    static bool isBusy = false;  // after a quick second tap, don't show another video
    if (isBusy)
        co_return false;
    isBusy = true;
    Finally resetBusy([] { isBusy = false; });

    auto& videos = VideoAdsModel::Instance();
    auto& wallet = WalletModel::Instance();
    if (wallet.SkipItAmount() > 0) {
        wallet.SpendSkipIt(source);
    } else {
        auto* ad = videos.GetNextRewardedAd();
        bool isWatched = ad && co_await ad->ShowRewardedAd(placement);
        if (!isWatched) {
            Toast::ShowTerm("video_ad_failed_load");
            co_return false;
        }
    }

    videos.OnVideoAdRewarded(placement);
    co_return true;
}
