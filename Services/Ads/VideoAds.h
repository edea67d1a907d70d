#pragma once

#include "Engine/Routines/Routine.h"
#include "Utility/Event.h"

#include <memory>
#include <optional>
#include <vector>

struct AdError {
    int32_t code = 0;
    std::string message;
};

struct PaidAd {
    int64_t micros = 0;  // millionths of the currency
    std::string currencyCode;
};

enum class AdEnding : uint8_t { Failed, ClosedEarly, Rewarded };

// A video that has been loaded.
class IRewardedAd {
public:
    virtual ~IRewardedAd() = default;
    virtual bool CanShow() const = 0;     // false if it was shown already or is too old
    virtual Answer<AdEnding> Show() = 0;  // returns when the video is closed and it is known whether the player has earned the reward

    Event<> Clicked{"video clicked"};
    Event<const PaidAd&> Paid{"video paid"};
};

struct LoadedAd {
    std::unique_ptr<IRewardedAd> ad;  // null if loading failed
    std::optional<AdError> error;
};

struct AdapterStatus {
    std::string name;
    bool isReady = false;
    std::string description;
};

// The rewarded videos of the device, and the player's consent to them. Main thread only.
class IVideoAds {
public:
    virtual ~IVideoAds() = default;

    virtual Answer<std::optional<AdError>> UpdateConsent(bool isUnderAge) = 0;
    virtual Answer<std::optional<AdError>> ShowConsentForm() = 0;  // does nothing if no form is required
    virtual bool CanRequestAds() const = 0;
    virtual bool HasConsented() const = 0;
    virtual void SendConsentToNetworks(bool hasConsented, bool doNotSell) = 0;  // passes the player's choice on to the ad networks
    virtual Answer<std::vector<AdapterStatus>> Start() = 0;

    virtual Answer<LoadedAd> Load(std::string adUnit) = 0;  // may never return

    static IVideoAds& Instance();  // the phone's implementation, or TestVideoAds
    static void Use(std::unique_ptr<IVideoAds> ads);
};
