#pragma once

#include <string_view>

// Sends the events for marketing to all services that receive them.
class MmpTracker {
public:
    static void LogEvent(std::string_view eventName);
    static void LogLogin() { LogEvent("Login"); }
    static void LogAdWatched(std::string_view placement);
    static void LogAdRevenue(std::string_view placement, std::string_view currencyCode, double normalPrice);
    static void LogInAppPurchase(std::string_view productId, float priceValue, std::string_view currencyCode);
    static void TrackLevelFinished(bool won, int journeyLevel);
};
