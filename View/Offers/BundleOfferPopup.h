#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "Model/Payments/PaymentModel.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

// Base of the popups that sell the bundles of a limited offer. If the popup is still open when the offer ends, the player can still buy.
class BundleOfferPopup : public Popup {
public:
    Ref<Label> remainingTimeLabel;
    Ref<AtlasImage> popupBackgroundImage;
    Ref<CanvasGroup> group;  // fades out when the popup closes

    void CloseAndAnimate();

protected:
    void Initialize(int64_t endTimestamp, PaymentReason paymentReason);
    void OnStart() override;
    void ConnectBuyButton(std::string productId, Ref<ButtonAl> button);  // the button shows the price and starts the purchase

    virtual const char* TitleTerm() const = 0;  // title of the popup that shows the bought rewards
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
