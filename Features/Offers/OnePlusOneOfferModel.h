#pragma once

#include "Features/Offers/TimedOfferModel.h"

// One bundle is bought, and another one comes with it.
class OnePlusOneOfferModel final
    : public TimedOfferModel<OnePlusOneOfferModel, &OffersData::OnePlusOneOfferData, &OffersMsg::onePlusOneOffer> {
public:
    bool TryResolve(const StoreTransaction& transaction, Rewards& rewards) override;
    std::optional<PurchasePromise> FindPromise(std::string_view productId) const override;
};
