#pragma once

#include "Records/Offers/OffersMsg.h"
#include "Utility/Time/GameTime.h"

// The state of an offer that ends at a certain time.
template <class Settings>
struct TimedOfferData {
    int64_t endTimestamp = 0, shownTimestamp = -1;
    RECORD(TimedOfferData, endTimestamp, shownTimestamp)

    // The next two members aren't saved. The settings come with each login.
    std::optional<Settings> offersSettings;
    bool isShownInThisSession = false;

    bool IsOver() const { return endTimestamp < GameTime::UtcNowTimestamp(); }
};

struct ThreeWayOfferData : TimedOfferData<ThreeWayOffersSettings> {
    bool isClaimed = false;
    RECORD_OF_BASE(ThreeWayOfferData, TimedOfferData, isClaimed)

    bool IsCompleted() const { return IsOver() || isClaimed; }
};

struct OnePlusOneOfferData : TimedOfferData<OnePlusOneOfferSettings> {
    bool isFreeClaimed = false, isPaidClaimed = false;
    RECORD_OF_BASE(OnePlusOneOfferData, TimedOfferData, isFreeClaimed, isPaidClaimed)

    bool IsCompleted() const { return IsOver() || (isFreeClaimed && isPaidClaimed); }
};

struct OffersData {
    std::optional<ThreeWayOfferData> ThreeWaysOfferData = ThreeWayOfferData();
    std::optional<::OnePlusOneOfferData> OnePlusOneOfferData = ::OnePlusOneOfferData();
    RECORD(OffersData, ThreeWaysOfferData, OnePlusOneOfferData)
};
