#include "Services/Analytics/MmpTracker.h"

#include "Services/Analytics/FirebaseManagerWrapper.h"
#include "Services/Social/FacebookManagerWrapper.h"

void MmpTracker::LogEvent(std::string_view eventName) {
    FirebaseManagerWrapper::Instance().LogEvent(eventName);
    FacebookManagerWrapper::Instance().LogEvent(eventName);
}

void MmpTracker::LogAdWatched(std::string_view placement) {
    FacebookManagerWrapper::Instance().LogAdWatched(placement);
    FirebaseManagerWrapper::Instance().LogEvent("AdWatched", {{"placement", placement}});
}

void MmpTracker::LogAdRevenue(std::string_view placement, std::string_view currencyCode, double normalPrice) {
    FacebookManagerWrapper::Instance().LogAdPaid(placement, currencyCode, normalPrice);
    FirebaseManagerWrapper::Instance().LogAdRevenue(placement, currencyCode, normalPrice);
}

void MmpTracker::LogInAppPurchase(std::string_view productId, float priceValue, std::string_view currencyCode) {
    FacebookManagerWrapper::Instance().LogInAppPurchase(priceValue, currencyCode);
    FirebaseManagerWrapper::Instance().LogPurchase(productId, productId, priceValue, currencyCode);
}

void MmpTracker::TrackLevelFinished(bool won, int journeyLevel) {
    FirebaseManagerWrapper::Instance().OnLevelFinished(won, journeyLevel);
    FacebookManagerWrapper::Instance().OnLevelFinished(won, journeyLevel);
}
