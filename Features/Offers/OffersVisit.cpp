#include "Features/Offers/OffersData.h"
#include "Players/Progress.h"
#include "Utility/Log.h"

PROGRESS(ThreeWayOffer, data.Get<OffersData>().ThreeWaysOfferData, Compose(state.isClaimed))
PROGRESS(OnePlusOneOffer, data.Get<OffersData>().OnePlusOneOfferData, Compose(state.isPaidClaimed))
