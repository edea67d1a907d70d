#include "Features/TreasuryOffer/CardTreasuryOfferModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

// A simulated player takes the next gift of the trail. It is free, or costs real money, a video or coins.
static bool TakeNext(SimulatedPlayer& player) {
    auto& trail = CardTreasuryOfferModel::Instance();
    if (!trail.IsActive())
        return false;

    int place = *trail.Offer()->FindSlotIndex(0);  // the next gift; an active trail always has one
    auto slot = trail.Offer()->Slot(place);
    if (slot.IsRealMoneyOffer())
        return player.TryToBuy(slot.productId);
    if (slot.videoAd) {
        bool hasWatched = player.TryToWatch(VideoAdsPlacement::JungleOffer);
        if (!hasWatched)
            return false;
    }

    bool isStillNext = trail.Offer()->FindSlotIndex(0) == place;  // the offer may have changed during the video
    if (!isStillNext || !player.AgreesToPay(slot.coinPrice))
        return false;
    player.Receive(trail.BuyNextOffer(place));
    return true;
}

VISIT(CardTreasuryOffer, TakeNext)
PROGRESS(CardTreasuryOffer, data.Get<std::optional<CardTreasuryOffer>>(),
         Compose(state.currentIndex, ' ', state.milestoneIndex, ' ', state.milestonePoints))
