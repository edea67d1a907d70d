#pragma once

#include "Engine/Templates/Template.h"
#include "Model/Payments/PaymentModel.h"
#include "Settings/Economy/ShopSettings.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"

class ShopOfferRenderer;

// The one offer of an event. It sells nothing more at its end: nobody could play with what it brings.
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

    ShopOffer _offer;  // the event's own may be replaced while this is open
};

// The button that leads there. It goes as soon as the offer is bought or over.
class EventOfferButton : public TimedOfferButton {
public:
    TemplateRef popup;
    Ref<SceneObject> spinning;  // turns round now and then

protected:
    void OnStarted() override;
    virtual const ShopOffer* FindOffer() const = 0;  // null: there is none

private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick();
};
