#pragma once

#include "Records/Payments/PaymentReason.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/PiggyBank/PiggyBankPopup.h"
#include "View/Rewards/CollectingEffectController.h"

// The pig at home: coins drop into it after a win.
class PiggyBankBtnController : public TimedOfferButton {
public:
    Ref<AtlasImage> piggyBankIcon;
    Ref<CollectingEffectController> coinCollector;
    TemplateRef coinsAmountFlyoutComponent;

    Routine DropCoins(int32_t coins);  // until one has seen how many

private:
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { PiggyBankPopup::Show(PaymentReason::PiggyBankHomeScreen); }
};
