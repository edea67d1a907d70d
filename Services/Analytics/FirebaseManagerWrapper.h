#pragma once

#include "Services/Analytics/AnalyticsTracker.h"

// An external service that receives a few events for marketing. A desktop has none.
class IAppEvents {
public:
    virtual ~IAppEvents() = default;
    virtual void SetUserId(const std::string& userId) = 0;
    virtual void LogEvent(std::string_view eventName, const AnalyticsParams& params) = 0;
};

// Sends events to an IAppEvents service and adds the days since the player's registration. Sends nothing if there is no service, or if the
// game server has set AnalyticsEnabled to false.
class FirebaseManagerWrapper {
public:
    static FirebaseManagerWrapper& Instance();

    bool AnalyticsEnabled = true;

    bool Initialized() const { return _service != nullptr; }
    void OnFirebaseInitialized(std::unique_ptr<IAppEvents> service, int64_t userId);
    void OnLogin(int64_t userId, bool isEnabled);
    void LogEvent(std::string_view eventName, AnalyticsParams parameters = {});
    void LogException(std::string_view message, std::string_view customMessage);
    void OnLevelFinished(bool won, int journeyLevel);
    void LogAdRevenue(std::string_view placement, std::string_view currency, double price);
    void LogPurchase(std::string_view itemId, std::string_view itemName, double price, std::string_view currency);

private:
    std::unique_ptr<IAppEvents> _service;
};
