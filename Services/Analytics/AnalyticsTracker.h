#pragma once

#include "Utility/Json.h"
#include "Utility/Time/DateTime.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

using AnalyticsParams = std::vector<std::pair<std::string, Json>>;

// The service that collects events. What reaches it is sent in order.
class IAnalyticsClient {
public:
    virtual ~IAnalyticsClient() = default;
    virtual void SetUserId(const std::string& userId) = 0;
    virtual void SetUserProperty(std::string_view name, const Json& value, bool onlyOnce) = 0;
    virtual void LogEvent(std::string_view name, const AnalyticsParams& params) = 0;
};

// Writes everything down in a file of the player's folder, a line an event. The last one and the one before are kept.
std::unique_ptr<IAnalyticsClient> CreateFileAnalyticsClient();

// What the models know of the player. They keep it up to date; every event looks here.
struct AnalyticsSubject {
    bool isLoaded = false;  // the player's document is there
    bool isFirstSession = false;
    std::string journeyGroup;
    int64_t settingsVersion = 0;
    int32_t userLevel = 0, totalPlayedLevels = 0, totalAdsWatched = 0, skipsSpent = 0;
    double totalAmountSpent = 0, totalVideoAdPaid = 0, winRate = 0;
};

// The one way to tell how the game is played. Every event says in which scene it happened and how long the player has been
// with us. Main thread only, except for errors.
class AnalyticsTracker {
public:
    static constexpr int64_t DummyUserId = -1389;  // until the device has one

    static AnalyticsSubject Subject;

    static void Initialize(int64_t userId, DateTime registrationTime);  // id 0: none yet
    static void SetClient(std::unique_ptr<IAnalyticsClient> client);
    static void SetUserId(int64_t userId, DateTime registrationTime);
    static void SetRegistrationProperties();
    static void SetUserProperty(std::string_view propertyName, std::string_view value);
    static void SetFirstPurchaseDate(DateTime date);
    static void SetInstallReferrer(std::string_view referrer);
    static int GetCohortDay();  // whole days since the registration

    static void LogEvent(std::string_view eventName, AnalyticsParams eventParams = {});
    static void LogRevenue(std::string_view productId, int amount, double priceInDollars, std::string_view currencyCode,
                           std::string_view localizedPrice);
    static void LogAdEarned(std::string_view placement, int64_t adId, std::string_view currencyCode, int64_t microUnits);

    // Also to the log, and from any thread. Failures that a Guard caught come here by themselves.
    static void LogError(std::string_view message, std::string_view stackTrace = {});
};
