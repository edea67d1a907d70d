#include "Features/Offers/ThreeWayOfferModel.h"

#include "Model/LiveEvents/EventSyncOrder.h"
#include "Model/ModelOrder.h"
#include "Model/Payments/PaymentResolverOrder.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Utility/Log.h"

std::optional<Rewards> ThreeWayOfferModel::FindRewards(std::string_view productId) const {
    auto& settings = *Offer()->offersSettings;
    Rewards all;
    for (auto& bundle : settings.OfferSettings) {
        if (bundle.ProductId == productId)
            return bundle.Rewards;
        // The settings list the largest bundle last. Put its rewards first, so that merging keeps their order, with the best reward last.
        all.insert(all.begin(), bundle.Rewards.begin(), bundle.Rewards.end());
    }
    return settings.AllOffersSettings.ProductId == productId ? std::optional(Reward::MergeRewards(all)) : std::nullopt;
}

void ThreeWayOfferModel::MarkBought(std::string_view productId) {
    auto& bundles = Offer()->offersSettings->OfferSettings;
    size_t place = 0;
    while (place < bundles.size() && bundles[place].ProductId != productId)
        ++place;
    AnalyticsTracker::LogEvent("OfferBought", {{"offerId", place < bundles.size() ? Compose("offer_", place) : "all_offers"}});
    Offer()->isClaimed = true;
}

MODEL(ThreeWayOfferModel)
LIVE_EVENT(ThreeWayOfferModel, Offers)
PAYMENT_RESOLVER(ThreeWayOfferModel)
