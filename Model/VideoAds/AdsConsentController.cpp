#include "Model/VideoAds/AdsConsentController.h"

#include "Model/VideoAds/VideoAdsModel.h"
#include "Services/Analytics/AnalyticsTracker.h"

Routine AdsConsentController::StartFlow() {
    auto& ads = IVideoAds::Instance();
    co_await NextFrame();
    if (auto error = co_await ads.UpdateConsent(false)) {
        LogError(error->message);
        co_return;
    }
    co_await NextFrame();
    if (auto error = co_await ads.ShowConsentForm()) {
        LogError(Compose("ErrorCode ", error->code, ", msg = ", error->message));
        AnalyticsTracker::LogEvent("ConsentFailed", {{"errorCode", Compose(error->code)}, {"msg", error->message}});
        co_return;
    }
    if (!ads.CanRequestAds()) {
        AnalyticsTracker::LogEvent("MobileAdsDisabled");
        co_return;
    }
    AnalyticsTracker::LogEvent("ConsentSuccess");
    constexpr bool DoNotSell = true;
    ads.TellNetworks(ads.HasConsented(), DoNotSell);
    for (auto& adapter : co_await ads.Start())
        AnalyticsTracker::LogEvent(
            "MobileAdapterStatus",
            {{"adapterName", adapter.name}, {"state", adapter.isReady ? "Ready" : "NotReady"}, {"desc", adapter.description}});
    VideoAdsModel::Instance().OnAdsInitialized();
}
