#pragma once

#include "Services/Ads/VideoAds.h"
#include "Settings/VideoAdUnits.h"
#include "Utility/Time/Millis.h"

// Loads a video in advance, and shows it at any placement that asks for one.
class MultiPlacementRewardedAd final : public RoutineOwner {
public:
    static constexpr int64_t TimoutDelayMillis = 10 * Millis::Minute, DayMillis = Millis::Day;
    static constexpr int NoFillErrorCode = 3, MinVersionNotSupported = 4, MediationNoFillErrorCode = 9, NoAdToShow = 1, InternalError = 0;

    static inline bool HasAnyActive = false;  // true while a video is on the screen

    MultiPlacementRewardedAd(VideoAdsPlacement placement, bool isEnabled);

    VideoAdsPlacement Placement;  // where the last video was shown
    RewardedAdSettings Settings;
    bool AutoPreloadOnEarnedReward = true, TimeoutOnNoFill = true, Enabled = true;
    int64_t NextWindowTimestamp = 0;  // no video is loaded in advance before this time
    int64_t CurrentId = 0;            // time when the last video started

    bool IsReady() const { return _rewardedAd && _rewardedAd->CanShow(); }
    void Preload();
    // Shows a video, and loads one first if necessary. Returns whether the player has watched it. If the caller is destroyed before
    // the video has started, it isn't shown. Returns false at once while another caller waits or a video is on the screen.
    Answer<bool> ShowRewardedAd(VideoAdsPlacement placement);

private:
    RunningRoutine StartLoad();
    Routine Load();
    Routine Show();
    void OnFailedToLoadAdd(const std::optional<AdError>& error, float duration);
    void OnEarnedReward();
    void OnAdPaid(const PaidAd& paid);

    std::unique_ptr<IRewardedAd> _rewardedAd;
    RunningRoutine _load, _show;
    std::weak_ptr<void> _caller;
    bool _rewarded = false;
};
