#pragma once

#include "Records/Payments/PaymentReason.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/PiggyBank/PiggyBankPopup.h"
#include "View/Rewards/CollectingEffectController.h"

// The button of the piggy bank on the home screen. Coins drop into it after a won level.
class PiggyBankBtnController : public TimedOfferButton {
public:
    Ref<AtlasImage> piggyBankIcon;
    Ref<CollectingEffectController> coinCollector;
    TemplateRef coinsAmountFlyoutComponent;

    Routine DropCoins(int32_t coins);  // returns when the amount has faded out

private:
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { PiggyBankPopup::Show(PaymentReason::PiggyBankHomeScreen); }
};
