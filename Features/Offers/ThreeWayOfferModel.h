#pragma once

#include "Features/Offers/TimedOfferModel.h"
#include "Records/Rewards/RewardSource.h"

// The player can buy one of three bundles, or all of them together.
class ThreeWayOfferModel final
    : public TimedOfferModel<ThreeWayOfferModel, &OffersData::ThreeWaysOfferData, &OffersMsg::threeWayOffer, RewardSource::ThreeWayOffer> {
private:
    std::optional<Rewards> FindRewards(std::string_view productId) const override;
    void MarkBought(std::string_view productId) override;
};
