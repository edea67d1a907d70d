#pragma once

#include "Model/Payments/PaymentModel.h"
#include "Records/Payments/PaymentReason.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"

class ShopOfferRenderer;
struct SpecialOffer;

// The special offer that has its turn, large and in the landscape of its theme. Still open at its end, it still sells.
class SpecialOfferPopup : public Popup {
public:
    Ref<ShopOfferRenderer> offerRenderer;
    Ref<AtlasImage> backgroundImage;
    Ref<Label> timerLabel;

    static Ref<SpecialOfferPopup> Show(PaymentReason paymentReason);  // none, once the offer is over

private:
    void OnStart() override;
    void ShowTime();
    void OnBoughtSuccess(const StoreTransaction& transaction, const Rewards& rewards);

    const SpecialOffer* _offer = nullptr;  // settings stay where they are
    int64_t _endTimestamp = 0;
};

class SpecialOfferBtnController : public TimedOfferButton {
public:
    Ref<SceneObject> characterHolder;  // for the one whose theme it is

private:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { SpecialOfferPopup::Show(PaymentReason::HomeScreenOpen); }
};
