#include "Model/VideoAds/MultiPlacementRewardedAd.h"

#include "Model/Wallet/WalletModel.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Analytics/MmpTracker.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/GameTime.h"

namespace {
constexpr double MaxSecondsToLoad = 15;

float SecondsSince(double time) { return static_cast<float>(DeviceClock::SecondsSinceStart() - time); }
}  // namespace

MultiPlacementRewardedAd::MultiPlacementRewardedAd(VideoAdsPlacement placement, bool isEnabled) : Placement(placement), Enabled(isEnabled) {
    if (auto* settings = VideoAdUnits::Instance().GetSettings(placement))
        Settings = *settings;
}

// Loads the next video, so that the player doesn't have to wait for it.
void MultiPlacementRewardedAd::Preload() {
    bool mustWait = TimeoutOnNoFill && GameTime::UtcNowTimestamp() < NextWindowTimestamp;
    if (!mustWait && !_show.IsRunning() && !IsReady())
        StartLoad();
}

RunningRoutine MultiPlacementRewardedAd::StartLoad() {
    if (!_load.IsRunning())
        _load = StartRoutine(Load());
    return _load;
}

// Asks the ad service for a video, for at most 15 seconds.
Routine MultiPlacementRewardedAd::Load() {
    _rewardedAd.reset();
    double startTime = DeviceClock::SecondsSinceStart();

    auto loaded = std::make_shared<LoadedAd>();
    auto request =
        StartRoutine([loaded, adUnit = Settings.GetAdUnit()]() -> Routine { *loaded = co_await IVideoAds::Instance().Load(adUnit); });
    auto timeout = StartRoutine([]() -> Routine { co_await RealSeconds(MaxSecondsToLoad); });
    co_await Until([&] { return !request.IsRunning() || !timeout.IsRunning(); });
    timeout.Stop();
    request.Stop();

    if (!loaded->ad) {
        OnFailedToLoadAdd(loaded->error, SecondsSince(startTime));
        co_return;
    }
    _rewardedAd = std::move(loaded->ad);
    _rewardedAd->Clicked.Subscribe(*this, [this] { AnalyticsTracker::LogEvent("VideoAdClicked", {{"placement", NameOf(Placement)}}); });
    _rewardedAd->Paid.Subscribe(*this, &MultiPlacementRewardedAd::OnAdPaid);
    AnalyticsTracker::LogEvent("VideoAdPreload", {{"placement", NameOf(Placement)}, {"duration", SecondsSince(startTime)}});
}

// Logs the error. After some errors, no video is loaded in advance for a while: for ten minutes if there is no ad now, and for a day if the
// error will last.
void MultiPlacementRewardedAd::OnFailedToLoadAdd(const std::optional<AdError>& error, float duration) {
    AnalyticsParams params;
    if (error) {
        params.push_back({"code", Compose(error->code)});
        params.push_back({"message", error->message});

        int code = error->code;
        bool hasNoAd = code == NoFillErrorCode || code == MediationNoFillErrorCode || code == NoAdToShow;
        bool isLastingError = code == MinVersionNotSupported || code == InternalError;
        int64_t now = GameTime::UtcNowTimestamp();
        if (TimeoutOnNoFill && hasNoAd)
            NextWindowTimestamp = now + TimoutDelayMillis;
        else if (isLastingError)
            NextWindowTimestamp = now + DayMillis;
    } else {
        params.push_back({"message", "Rewarded ad failed to load an ad with error : "});
    }

    params.push_back({"placement", NameOf(Placement)});
    params.push_back({"duration", duration});
    AnalyticsTracker::LogEvent("VideoAdFailed", std::move(params));
}

// Shows a video, for which the caller then gives a reward. Returns false if the player hasn't watched it to the end.
Answer<bool> MultiPlacementRewardedAd::ShowRewardedAd(VideoAdsPlacement placement) {
    if (HasAnyActive || !_caller.expired())  // a video is on the screen, or another caller waits for one
        co_return false;

    auto asker = std::make_shared<int>();  // destroyed together with the coroutine that waits here
    _caller = asker;
    _rewarded = false;
    Placement = placement;

    // _show isn't owned by the caller, so a video on the screen continues if the caller is destroyed. If an earlier caller was destroyed
    // while the video was loading, _show still runs, and shows the video to this caller.
    if (!_show.IsRunning())
        _show = StartRoutine(Show());
    co_await _show;
    co_return _rewarded;
}

// Loads a video if there is none yet, and plays it.
Routine MultiPlacementRewardedAd::Show() {
    if (!IsReady())
        co_await StartLoad();
    if (!IsReady() || _caller.expired())  // there is no video, or the screen that has asked for it is closed
        co_return;

    HasAnyActive = true;
    AudioManager::Instance().PauseMusic();
    Finally done([] {
        HasAnyActive = false;
        AudioManager::Instance().ResumeMusic();
    });

    CurrentId = GameTime::UtcNowTimestamp();  // identifies this video in analytics
    std::string placement(NameOf(Placement));
    AnalyticsTracker::LogEvent("StartShowVideoAd", {{"placement", placement}});
    auto ending = co_await _rewardedAd->Show();

    _rewarded = ending == AdEnding::Rewarded;
    if (_rewarded)
        OnEarnedReward();
    if (ending == AdEnding::Failed)
        AnalyticsTracker::LogEvent("VideoAdFullscreenFailed", {{"placement", placement}});
    else
        AnalyticsTracker::LogEvent("VideoAdFullScreenClosed", {{"placement", placement}, {"rewarded", _rewarded ? "True" : "False"}});

    if (AutoPreloadOnEarnedReward)  // despite the name, also if the player gets no reward
        StartLoad();
}

void MultiPlacementRewardedAd::OnEarnedReward() {
    auto& wallet = WalletModel::Instance();
    ++wallet.Wallet().totalAdsWatched;
    AnalyticsTracker::LogEvent("VideoAdReward", {{"placement", NameOf(Placement)}, {"adId", Compose(CurrentId)}});
    wallet.SaveState();
    MmpTracker::LogAdWatched(NameOf(Placement));
}

void MultiPlacementRewardedAd::OnAdPaid(const PaidAd& paid) {
    AnalyticsTracker::LogAdEarned(NameOf(Placement), CurrentId, paid.currencyCode, paid.micros);
    double amount = static_cast<double>(paid.micros) / 1'000'000;
    WalletModel::Instance().AddIaaSpend(amount);
}
