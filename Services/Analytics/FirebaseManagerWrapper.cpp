#include "Services/Analytics/FirebaseManagerWrapper.h"

#include "Utility/Guard.h"
#include "Utility/Log.h"

FirebaseManagerWrapper& FirebaseManagerWrapper::Instance() {
    static FirebaseManagerWrapper instance;
    return instance;
}

void FirebaseManagerWrapper::OnFirebaseInitialized(std::unique_ptr<IAppEvents> service, int64_t userId) {
    _service = std::move(service);
    if (userId != 0)
        _service->SetUserId(Compose(userId));
}

void FirebaseManagerWrapper::OnLogin(int64_t userId, bool isEnabled) {
    if (!Initialized())
        return;
    _service->SetUserId(Compose(userId));
    AnalyticsEnabled = isEnabled;
}

void FirebaseManagerWrapper::LogEvent(std::string_view eventName, AnalyticsParams parameters) {
    if (!Initialized() || !AnalyticsEnabled)
        return;
    parameters.push_back({"cohortDay", AnalyticsTracker::GetCohortDay()});
    Guard("marketing events", [&] { _service->LogEvent(eventName, parameters); });
}

void FirebaseManagerWrapper::LogException(std::string_view message, std::string_view customMessage) {
    LogEvent("Exception", {{"message", message}, {"customMessage", customMessage}});
}

// Logs each of the first 25 won levels, and then every 25th level.
void FirebaseManagerWrapper::OnLevelFinished(bool won, int journeyLevel) {
    if (won && (journeyLevel <= 25 || journeyLevel % 25 == 0))
        LogEvent(Compose("ReachedLevel", journeyLevel));
}

void FirebaseManagerWrapper::LogPurchase(std::string_view itemId, std::string_view itemName, double price, std::string_view currency) {
    LogEvent("custom_purchase", {{"item_id", itemId}, {"item_name", itemName}, {"price", price}, {"value", price}, {"currency", currency}});
}

void FirebaseManagerWrapper::LogAdRevenue(std::string_view placement, std::string_view currency, double price) {
    LogEvent("custom_ad_revenue", {{"item_id", placement}, {"price", price}, {"currency", currency}, {"value", price}});
}
