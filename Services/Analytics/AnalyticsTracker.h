#pragma once

#include "Utility/Json.h"
#include "Utility/Time/DateTime.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

using AnalyticsParams = std::vector<std::pair<std::string, Json>>;

// The service that collects the analytics events. Events are sent in the order of the calls.
class IAnalyticsClient {
public:
    virtual ~IAnalyticsClient() = default;
    virtual void SetUserId(const std::string& userId) = 0;
    virtual void SetUserProperty(std::string_view name, const Json& value, bool onlyOnce) = 0;
    virtual void LogEvent(std::string_view name, const AnalyticsParams& params) = 0;
};

// Writes each event as a line into a file in the player's folder. When the file gets too large, starts a new
// one and keeps the previous one.
std::unique_ptr<IAnalyticsClient> CreateFileAnalyticsClient();

// What analytics needs to know about the player. The models keep it up to date, and its values are sent with the events.
struct AnalyticsSubject {
    bool isLoaded = false;  // the player's saved game has been loaded
    bool isFirstSession = false;
    std::string journeyGroup;
    int64_t settingsVersion = 0;
    int32_t userLevel = 0, totalPlayedLevels = 0, totalAdsWatched = 0, skipsSpent = 0;
    double totalAmountSpent = 0, totalVideoAdPaid = 0, winRate = 0;
};

// Logs analytics events. Adds the current scene and the days since the player's registration to each of them. Main
// thread only, except for LogError().
class AnalyticsTracker {
public:
    static constexpr int64_t DummyUserId = -1389;  // used until the device has an id

    static AnalyticsSubject Subject;

    static void Initialize(int64_t userId, DateTime registrationTime);  // userId is 0 if the device has none yet
    static void SetClient(std::unique_ptr<IAnalyticsClient> client);
    static void SetUserId(int64_t userId, DateTime registrationTime);
    static void SetRegistrationProperties();
    static void SetUserProperty(std::string_view propertyName, std::string_view value);
    static void SetFirstPurchaseDate(DateTime date);
    static void SetInstallReferrer(std::string_view referrer);
    static int GetCohortDay();  // days since the registration

    static void LogEvent(std::string_view eventName, AnalyticsParams eventParams = {});
    static void LogRevenue(std::string_view productId, int amount, double priceInDollars, std::string_view currencyCode,
                           std::string_view localizedPrice);
    static void LogAdEarned(std::string_view placement, int64_t adId, std::string_view currencyCode, int64_t microUnits);

    // Also writes the message to the log. Can be called from any thread. Failures caught by a Guard are reported automatically.
    static void LogError(std::string_view message, std::string_view stackTrace = {});
};
