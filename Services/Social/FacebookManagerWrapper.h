#pragma once

#include "Engine/Graphics/Texture.h"
#include "Engine/Routines/Routine.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Social/AccountLogin.h"

#include <map>

// The service itself. There is none on a desktop.
class IFacebook {
public:
    virtual ~IFacebook() = default;
    virtual void LogAppEvent(std::string_view name, double value, const AnalyticsParams& params) = 0;
    virtual void LogPurchase(double price, std::string_view currency, const AnalyticsParams& params) = 0;
    virtual void LogIn(std::string_view permission, Callback<const AccountLogin&> then) = 0;
    virtual void LogOut() {}
    virtual std::string GraphAddress() = 0;  // "https://…", where pictures come from
};

// Everything that goes to Facebook and comes from there. Without the service events are dropped, logins fail, and nobody
// has a picture.
class FacebookManagerWrapper : public RoutineOwner {
public:
    static constexpr int PicWidth = 200, PicHeight = 200;

    static FacebookManagerWrapper& Instance();
    void OnInitialized(std::unique_ptr<IFacebook> service) { _service = std::move(service); }
    bool IsInitialized() const { return _service != nullptr; }

    // ---- events for marketing
    void LogEvent(std::string_view eventName, int totalSum = 0, AnalyticsParams params = {});
    void OnLevelFinished(bool won, int journeyLevel);
    void LogInAppPurchase(float priceValue, std::string_view currencyCode);
    void LogAdWatched(std::string_view placement);
    void LogAdPaid(std::string_view placement, std::string_view currency, double revenue);

    Answer<AccountLogin> LogIn();
    void LogOut();

    // A player's picture: from this run, from the device for 15 days, or from the network. None when there is none.
    Answer<TextureId> FetchPicture(int64_t facebookId);

private:
    static AnalyticsParams AppendMandatoryEvents(AnalyticsParams params);
    std::string GetCachedProfileImagePath(int64_t facebookId) const;

    std::unique_ptr<IFacebook> _service;
    std::map<int64_t, TextureId> _cachedProfilePics;
};
