#pragma once

#include "Features/Offers/TimedOfferModel.h"
#include "Records/Rewards/RewardSource.h"

// One bundle is bought, and another one comes with it.
class OnePlusOneOfferModel final : public TimedOfferModel<OnePlusOneOfferModel, &OffersData::OnePlusOneOfferData,
                                                          &OffersMsg::onePlusOneOffer, RewardSource::OnePlusOneOffer> {
private:
    std::optional<Rewards> FindRewards(std::string_view productId) const override;
    void MarkBought(std::string_view productId) override;
};
