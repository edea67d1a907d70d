#pragma once

#include "View/MiniGames/MiniGameIcon.h"
#include "View/Offers/EventOfferPopup.h"

// The icons on the home screen for the game Higher or Lower, and for its offer.
class LuckyGuessBtnController : public MiniGameIcon {
private:
    MiniGameModel& Game() const override;
    void OpenGame() override;
};
class LuckyGuessOfferBtnController : public EventOfferButton {
private:
    const ShopOffer* FindOffer() const override;
};

// The icons on the home screen for the game Twenty-One, with a chip that hops now and then, and for its offer.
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
