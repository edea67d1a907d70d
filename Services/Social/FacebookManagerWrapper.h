#pragma once

#include "Engine/Graphics/Texture.h"
#include "Engine/Routines/Routine.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Social/AccountLogin.h"

#include <map>

// The interface to Facebook's library. A desktop has none.
class IFacebook {
public:
    virtual ~IFacebook() = default;
    virtual void LogAppEvent(std::string_view name, double value, const AnalyticsParams& params) = 0;
    virtual void LogPurchase(double price, std::string_view currency, const AnalyticsParams& params) = 0;
    virtual void LogIn(std::string_view permission, Callback<const AccountLogin&> then) = 0;
    virtual void LogOut() {}
    virtual std::string GraphAddress() = 0;  // "https://…", the address for profile pictures
};

// All communication with Facebook. Without the library, events are dropped, logins fail, and players have no picture.
class FacebookManagerWrapper : public RoutineOwner {
public:
    static constexpr int PicWidth = 200, PicHeight = 200;

    static FacebookManagerWrapper& Instance();
    void OnInitialized(std::unique_ptr<IFacebook> service) { _service = std::move(service); }
    bool IsInitialized() const { return _service != nullptr; }

    // ---- Events for marketing
    void LogEvent(std::string_view eventName, int totalSum = 0, AnalyticsParams params = {});
    void OnLevelFinished(bool won, int journeyLevel);
    void LogInAppPurchase(float priceValue, std::string_view currencyCode);
    void LogAdWatched(std::string_view placement);
    void LogAdPaid(std::string_view placement, std::string_view currency, double revenue);

    Answer<AccountLogin> LogIn();
    void LogOut();

    // Returns the profile picture of a player: from memory, from the device if it is at most 15 days old, or from the network. Returns
    // TextureId::None if there is none.
    Answer<TextureId> FetchPicture(int64_t facebookId);

private:
    static AnalyticsParams AppendMandatoryEvents(AnalyticsParams params);
    std::string GetCachedProfileImagePath(int64_t facebookId) const;

    std::unique_ptr<IFacebook> _service;
    std::map<int64_t, TextureId> _cachedProfilePics;
};
