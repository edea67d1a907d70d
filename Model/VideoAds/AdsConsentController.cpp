#include "Model/VideoAds/AdsConsentController.h"

#include "Model/VideoAds/VideoAdsModel.h"
#include "Services/Analytics/AnalyticsTracker.h"

// Runs once at the start of the game. Asks the player whether the video ads may use personal data, and then starts the ads. If this fails,
// no videos are shown.
Routine AdsConsentController::StartFlow() {
    auto& ads = IVideoAds::Instance();

    co_await NextFrame();
    auto updateError = co_await ads.UpdateConsent(/*isUnderAge=*/false);
    if (updateError) {
        LogError(updateError->message);
        co_return;
    }

    co_await NextFrame();
    auto formError = co_await ads.ShowConsentForm();
    if (formError) {
        LogError(Compose("ErrorCode ", formError->code, ", msg = ", formError->message));
        AnalyticsTracker::LogEvent("ConsentFailed", {{"errorCode", Compose(formError->code)}, {"msg", formError->message}});
        co_return;
    }
    if (!ads.CanRequestAds()) {
        AnalyticsTracker::LogEvent("MobileAdsDisabled");
        co_return;
    }
    AnalyticsTracker::LogEvent("ConsentSuccess");

    constexpr bool DoNotSell = true;  // ad networks may never sell the player's data, even if they may use it
    ads.SendConsentToNetworks(ads.HasConsented(), DoNotSell);
    auto adapters = co_await ads.Start();
    for (auto& adapter : adapters)
        AnalyticsTracker::LogEvent(
            "MobileAdapterStatus",
            {{"adapterName", adapter.name}, {"state", adapter.isReady ? "Ready" : "NotReady"}, {"desc", adapter.description}});
    VideoAdsModel::Instance().OnAdsInitialized();
}
