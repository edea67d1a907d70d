#include "Features/Offers/OnePlusOneOfferModel.h"

#include "Services/Analytics/AnalyticsTracker.h"

std::optional<PurchasePromise> OnePlusOneOfferModel::FindPromise(std::string_view productId) const {
    if (!IsOfferAvailable() || Offer()->offersSettings->ProductId != productId)
        return std::nullopt;
    auto& settings = *Offer()->offersSettings;
    PurchasePromise promise{settings.PaidRewards, RewardSource::OnePlusOneOffer};
    promise.rewards.insert(promise.rewards.end(), settings.FreeRewards.begin(), settings.FreeRewards.end());
    return promise;
}

bool OnePlusOneOfferModel::TryResolve(const StoreTransaction& transaction, Rewards& rewards) {
    auto promise = FindPromise(transaction.ProductId);
    if (!promise)
        return false;
    AnalyticsTracker::LogEvent("OnePlusOneOfferBought");
    rewards = promise->rewards;
    PaymentResolverManager::Grant(rewards, promise->source);
    Offer()->isPaidClaimed = Offer()->isFreeClaimed = true;
    SaveState();
    return true;
}

MODEL(OnePlusOneOfferModel, 43)
LIVE_EVENT(OnePlusOneOfferModel, 18)
PAYMENT_RESOLVER(OnePlusOneOfferModel, 6)
