#pragma once

#include "View/MiniGames/MiniGameIcon.h"
#include "View/Offers/EventOfferPopup.h"

// Higher or Lower beside the room, and its offer.
class LuckyGuessBtnController : public MiniGameIcon {
private:
    MiniGameModel& Game() const override;
    void OpenGame() override;
};
class LuckyGuessOfferBtnController : public EventOfferButton {
private:
    const ShopOffer* FindOffer() const override;
};
