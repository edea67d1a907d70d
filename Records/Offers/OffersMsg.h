#pragma once

#include "Records/Rewards/Reward.h"

#include <optional>

// Offers for a limited time. An offer is identified by its endTimestamp: if that changes, it is a new offer.

struct ThreeWayOfferSettings {
    std::string ProductId;
    std::vector<Reward> Rewards;  // the best reward last
    RECORD(ThreeWayOfferSettings, ProductId, Rewards)
};

struct ThreeWayAllOffersSettings {
    std::string ProductId;
    int32_t DiscountAmount = 0;  // in percent, shown on the button
    RECORD(ThreeWayAllOffersSettings, ProductId, DiscountAmount)
};

// Three bundles. The player can buy one of them, or all together at a discount.
struct ThreeWayOffersSettings {
    int32_t EnabledFromLevel = 0;  // number of won levels
    std::vector<ThreeWayOfferSettings> OfferSettings;
    ThreeWayAllOffersSettings AllOffersSettings;
    RECORD(ThreeWayOffersSettings, EnabledFromLevel, OfferSettings, AllOffersSettings)

    bool IsEmpty() const { return OfferSettings.empty(); }
};

// Two bundles for the price of one: the player pays for the first and gets the second for free.
struct OnePlusOneOfferSettings {
    int32_t EnabledFromLevel = 0;  // number of won levels
    std::vector<Reward> PaidRewards, FreeRewards;  // the best reward last
    std::string ProductId;
    RECORD(OnePlusOneOfferSettings, EnabledFromLevel, PaidRewards, FreeRewards, ProductId)

    bool IsEmpty() const { return ProductId.empty(); }
};

template <class Settings>
struct TimedOfferMsg {
    int64_t endTimestamp = 0;
    std::optional<Settings> offersSettings;
    RECORD(TimedOfferMsg, endTimestamp, offersSettings)
};
using ThreeWayOfferMsg = TimedOfferMsg<ThreeWayOffersSettings>;
using OnePlusOneOfferMsg = TimedOfferMsg<OnePlusOneOfferSettings>;

// The offers that are running now.
struct OffersMsg {
    std::optional<OnePlusOneOfferMsg> onePlusOneOffer;
    std::optional<ThreeWayOfferMsg> threeWayOffer;
    RECORD(OffersMsg, onePlusOneOffer, threeWayOffer)
};
