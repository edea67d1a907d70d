#include "View/VideoAds/VideoOffer.h"

#include "Model/VideoAds/VideoAdsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "View/Common/Toast.h"

Answer<bool> VideoOffer::EarnReward(VideoAdsPlacement placement, RewardSource source) {
    static bool isBusy = false;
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
