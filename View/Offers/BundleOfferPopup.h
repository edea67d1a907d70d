#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "Model/Payments/PaymentModel.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

// Sells the bundles of an offer that ends. Still open at its end, it still sells.
class BundleOfferPopup : public Popup {
public:
    Ref<Label> remainingTimeLabel;
    Ref<AtlasImage> popupBackgroundImage;
    Ref<CanvasGroup> group;  // all that goes at the end

    void CloseAndAnimate();

protected:
    void Initialize(int64_t endTimestamp, PaymentReason paymentReason);
    void OnStart() override;
    void Sell(std::string productId, Ref<ButtonAl> button);  // which shows the price

    virtual const char* TitleTerm() const = 0;  // above what was bought
    virtual Routine Reveal() = 0;

private:
    void ShowTime();
    void Buy(std::string_view productId);
    void OnBoughtSuccess(const StoreTransaction& transaction, const Rewards& rewards);
    Routine FadeOut();

    int64_t _endTimestamp = 0;
    PaymentReason _paymentReason{};
    std::vector<std::string> _products;
    RunningRoutine _fadingOut;
};
