#include "Features/Offers/ThreeWayOfferModel.h"

#include "Model/LiveEvents/EventSyncOrder.h"
#include "Model/ModelOrder.h"
#include "Model/Payments/PaymentResolverOrder.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Log.h"

#include <algorithm>

// The offer consists of three bundles, and a fourth product that contains all of them. Returns what is in this product, or nothing if it
// isn't part of the offer.
std::optional<Rewards> ThreeWayOfferModel::FindRewards(std::string_view productId) const {
    auto& settings = *Offer()->offersSettings;
    Rewards all;
    for (auto& bundle : settings.OfferSettings) {
        if (bundle.ProductId == productId)
            return bundle.Rewards;
        // The largest bundle comes last in the settings. Put its rewards first, so that the merged list has the same order as this bundle.
        all.insert(all.begin(), bundle.Rewards.begin(), bundle.Rewards.end());
    }

    if (settings.AllOffersSettings.ProductId != productId)
        return std::nullopt;
    return Reward::MergeRewards(all);
}

void ThreeWayOfferModel::MarkBought(std::string_view productId) {
    auto& bundles = Offer()->offersSettings->OfferSettings;
    auto boughtBundle = std::find_if(bundles.begin(), bundles.end(), [&](auto& bundle) { return bundle.ProductId == productId; });
    bool isSingleBundle = boughtBundle != bundles.end();
    std::string offerId = isSingleBundle ? Compose("offer_", boughtBundle - bundles.begin()) : "all_offers";
    AnalyticsTracker::LogEvent("OfferBought", {{"offerId", offerId}});
    Offer()->isClaimed = true;
}

MODEL(ThreeWayOfferModel)
LIVE_EVENT(ThreeWayOfferModel, Offers)
PAYMENT_RESOLVER(ThreeWayOfferModel)
