#pragma once

#include "Records/Payments/PaymentReason.h"
#include "View/Offers/BundleOfferPopup.h"
#include "View/Offers/OfferBundleView.h"
#include "View/Offers/TimedOfferButton.h"

// Sells a bundle together with a second one for free. The free one, on the right, is locked until the purchase.
class OnePlusOneOfferPopup : public BundleOfferPopup {
public:
    Ref<OfferBundleView> paidBundle, freeBundle;
    Ref<AtlasImage> plusLabel;

    static Ref<OnePlusOneOfferPopup> Show(PaymentReason paymentReason);  // empty if the offer is over

private:
    const char* TitleTerm() const override { return "OnePlusOneOffer/one_plus_one_popup_title"; }
    Routine Reveal() override;
    void OnFreeButtonClicked();
};

class OnePlusOneOfferBtnController : public TimedOfferButton {
private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { OnePlusOneOfferPopup::Show(PaymentReason::OnePlusOneOfferHomeScreen); }
};
