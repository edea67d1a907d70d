#include "Features/Offers/OnePlusOneOfferModel.h"

#include "Model/LiveEvents/EventSyncOrder.h"
#include "Model/ModelOrder.h"
#include "Model/Payments/PaymentResolverOrder.h"
#include "Services/Analytics/AnalyticsTracker.h"

std::optional<Rewards> OnePlusOneOfferModel::FindRewards(std::string_view productId) const {
    auto& settings = *Offer()->offersSettings;
    if (settings.ProductId != productId)
        return std::nullopt;
    auto rewards = settings.PaidRewards;
    rewards.insert(rewards.end(), settings.FreeRewards.begin(), settings.FreeRewards.end());
    return rewards;
}

void OnePlusOneOfferModel::MarkBought(std::string_view) {
    AnalyticsTracker::LogEvent("OnePlusOneOfferBought");
    Offer()->isPaidClaimed = Offer()->isFreeClaimed = true;
}

MODEL(OnePlusOneOfferModel)
LIVE_EVENT(OnePlusOneOfferModel, Offers)
PAYMENT_RESOLVER(OnePlusOneOfferModel)
