#pragma once

#include "Services/Ads/VideoAds.h"
#include "Settings/VideoAdUnits.h"
#include "Utility/Time/Millis.h"

// Keeps a video ready, for whichever place asks next.
class MultiPlacementRewardedAd final : public RoutineOwner {
public:
    static constexpr int64_t TimoutDelayMillis = 10 * Millis::Minute, DayMillis = Millis::Day;
    static constexpr int NoFillErrorCode = 3, MinVersionNotSupported = 4, MediationNoFillErrorCode = 9, NoAdToShow = 1, InternalError = 0;

    static inline bool HasAnyActive = false;  // a video is on the screen

    MultiPlacementRewardedAd(VideoAdsPlacement placement, bool isEnabled);

    VideoAdsPlacement Placement;  // of the last show
    RewardedAdSettings Settings;
    bool AutoPreloadOnEarnedReward = true, TimeoutOnNoFill = true, Enabled = true;
    int64_t NextWindowTimestamp = 0;  // nothing is loaded ahead before it
    int64_t CurrentId = 0;            // when the last show began

    bool IsReady() const { return _rewardedAd && _rewardedAd->CanShow(); }
    void Preload();
    // Whether the player has watched it. Loads one first if need be, and shows it only if the caller is still there; a second
    // caller meanwhile gets no for an answer.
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
    std::weak_ptr<void> _asker;
    bool _rewarded = false;
};
