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

// Twenty-One beside the room, with a chip that hops now and then, and its offer.
class BlackJackBtnController : public MiniGameIcon {
public:
    Ref<SceneObject> chipIcon;

private:
    void OnStarted() override;
    MiniGameModel& Game() const override;
    void OpenGame() override;
};
class BlackJackOfferBtnController : public EventOfferButton {
private:
    const ShopOffer* FindOffer() const override;
};
