#pragma once

#include "Records/Payments/PaymentReason.h"
#include "View/Offers/BundleOfferPopup.h"
#include "View/Offers/OfferBundleView.h"
#include "View/Offers/TimedOfferButton.h"

// Sells three bundles, one by one or all together for less.
class ThreeWayOfferPopup : public BundleOfferPopup {
public:
    std::vector<Ref<OfferBundleView>> offerViews;
    Ref<SceneObject> allOffers;
    Ref<ButtonAl> buyAllOffersButton;
    Ref<Label> discountLabel;

    static Ref<ThreeWayOfferPopup> Show(PaymentReason paymentReason);  // empty if the offer is over

private:
    const char* TitleTerm() const override { return "ThreeWayOffer/three_way_offer_popup_title"; }
    Routine Reveal() override;

    Vector2 _allOffersPosition;
};

class ThreeWayOfferBtnController : public TimedOfferButton {
private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { ThreeWayOfferPopup::Show(PaymentReason::ThreeWayOfferHomeScreen); }
};
