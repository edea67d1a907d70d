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
    int64_t micros = 0;  // millionths
    std::string currencyCode;
};

enum class AdEnding : uint8_t { Failed, ClosedEarly, Rewarded };

// A video that has been loaded.
class IRewardedAd {
public:
    virtual ~IRewardedAd() = default;
    virtual bool CanShow() const = 0;     // it may have been shown, or be too old by now
    virtual Answer<AdEnding> Show() = 0;  // once it is closed, and known whether the player has seen enough of it

    Event<> Clicked{"video clicked"};
    Event<const PaidAd&> Paid{"video paid"};
};

struct LoadedAd {
    std::unique_ptr<IRewardedAd> ad;  // none: see the error
    std::optional<AdError> error;
};

struct AdapterStatus {
    std::string name;
    bool isReady = false;
    std::string description;
};

// The device's videos, and what the player has agreed to. Main thread only.
class IVideoAds {
public:
    virtual ~IVideoAds() = default;

    virtual Answer<std::optional<AdError>> UpdateConsent(bool isUnderAge) = 0;
    virtual Answer<std::optional<AdError>> ShowConsentForm() = 0;  // if one is required
    virtual bool CanRequestAds() const = 0;
    virtual bool HasConsented() const = 0;
    virtual void TellNetworks(bool hasConsented, bool doNotSell) = 0;  // those that bring the videos
    virtual Answer<std::vector<AdapterStatus>> Start() = 0;

    virtual Answer<LoadedAd> Load(std::string adUnit) = 0;  // may never come back

    static IVideoAds& Instance();  // a phone's, or TestVideoAds
    static void Use(std::unique_ptr<IVideoAds> ads);
};
