#pragma once

#include "Engine/Templates/Template.h"
#include "Model/Payments/PaymentModel.h"
#include "Settings/Economy/ShopSettings.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"

class ShopOfferRenderer;

// Sells the offer of an event. The player can't buy any more when the event is over, because the gifts are only useful during the event.
class EventOfferPopup : public Popup {
public:
    Ref<ShopOfferRenderer> offerRenderer;
    Ref<SceneObject> buyHolder;
    Ref<Label> timeLabel;

    static Ref<EventOfferPopup> Show(std::string_view path, const ShopOffer& offer);

private:
    void OnStart() override;
    void UpdateTime();
    void OnBoughtSuccess(const StoreTransaction& transaction, const Rewards& rewards);

    ShopOffer _offer;  // a copy, because the event may replace its offer while the popup is open
};

// The button on the home screen that opens an EventOfferPopup. Disappears when the offer has been bought or has ended.
class EventOfferButton : public TimedOfferButton {
public:
    TemplateRef popup;
    Ref<SceneObject> spinning;  // turns now and then; may be empty

protected:
    void OnStarted() override;
    virtual const ShopOffer* FindOffer() const = 0;  // null if there is no offer

private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick();
};
