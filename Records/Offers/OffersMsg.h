#pragma once

#include "Records/Rewards/Reward.h"

#include <optional>

// Offers that end. Each is known by its end: one with another end is a new one.

struct ThreeWayOfferSettings {
    std::string ProductId;
    std::vector<Reward> Rewards;  // the best one last
    RECORD(ThreeWayOfferSettings, ProductId, Rewards)
};

struct ThreeWayAllOffersSettings {
    std::string ProductId;
    int32_t DiscountAmount = 0;  // percent, as the button says
    RECORD(ThreeWayAllOffersSettings, ProductId, DiscountAmount)
};

// Three bundles, of which the player buys one, or all together for less.
struct ThreeWayOffersSettings {
    int32_t EnabledFromLevel = 0;  // won levels
    std::vector<ThreeWayOfferSettings> OfferSettings;
    ThreeWayAllOffersSettings AllOffersSettings;
    RECORD(ThreeWayOffersSettings, EnabledFromLevel, OfferSettings, AllOffersSettings)

    bool IsEmpty() const { return OfferSettings.empty(); }
};

// Two bundles: one is bought, the other comes with it.
struct OnePlusOneOfferSettings {
    int32_t EnabledFromLevel = 0;  // won levels
    std::vector<Reward> PaidRewards, FreeRewards;  // the best one last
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

// What isn't in it doesn't run.
struct OffersMsg {
    std::optional<OnePlusOneOfferMsg> onePlusOneOffer;
    std::optional<ThreeWayOfferMsg> threeWayOffer;
    RECORD(OffersMsg, onePlusOneOffer, threeWayOffer)
};
