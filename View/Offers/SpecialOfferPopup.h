#pragma once

#include "Model/Payments/PaymentModel.h"
#include "Records/Payments/PaymentReason.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"

class ShopOfferRenderer;
struct SpecialOffer;

// Sells the current special offer, with the background of its theme. If this popup is still open when the offer ends, the player can still
// buy.
class SpecialOfferPopup : public Popup {
public:
    Ref<ShopOfferRenderer> offerRenderer;
    Ref<AtlasImage> backgroundImage;
    Ref<Label> timerLabel;

    static Ref<SpecialOfferPopup> Show(PaymentReason paymentReason);  // empty if the offer is over

private:
    void OnStart() override;
    void ShowTime();
    void OnBoughtSuccess(const StoreTransaction& transaction, const Rewards& rewards);

    const SpecialOffer* _offer = nullptr;  // points into the settings, which stay in memory
    int64_t _endTimestamp = 0;
};

class SpecialOfferBtnController : public TimedOfferButton {
public:
    Ref<SceneObject> characterHolder;  // parent of the character that belongs to the theme

private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { SpecialOfferPopup::Show(PaymentReason::HomeScreenOpen); }
};
