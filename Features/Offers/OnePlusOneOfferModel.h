#pragma once

#include "Features/Offers/TimedOfferModel.h"
#include "Records/Rewards/RewardSource.h"

// The player buys one bundle and gets another one for free.
class OnePlusOneOfferModel final : public TimedOfferModel<OnePlusOneOfferModel, &OffersData::OnePlusOneOfferData,
                                                          &OffersMsg::onePlusOneOffer, RewardSource::OnePlusOneOffer> {
private:
    std::optional<Rewards> FindRewards(std::string_view productId) const override;
    void MarkBought(std::string_view productId) override;
};
