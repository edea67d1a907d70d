#include "View/Offers/OnePlusOneOfferPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Offers/OnePlusOneOfferModel.h"
#include "Records/Payments/PaymentReason.h"
#include "View/Common/Toast.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"

COMPONENT(OnePlusOneOfferPopup, BundleOfferPopup, paidBundle, freeBundle, plusLabel, OnFreeButtonClicked)
COMPONENT(OnePlusOneOfferBtnController, TimedOfferButton, OnClick)

// Offers a bundle of rewards together with a second one for free. Returns an empty Ref if the offer is over.
Ref<OnePlusOneOfferPopup> OnePlusOneOfferPopup::Show(PaymentReason paymentReason) {
    auto& model = OnePlusOneOfferModel::Instance();
    if (!model.IsOfferActive())
        return {};

    auto& offer = *model.Offer();
    auto popup = FromTemplate<OnePlusOneOfferPopup>("UI/HomeScreen/Offers/OnePlusOneOfferPopup");
    popup->Initialize(offer.endTimestamp, paymentReason);
    popup->paidBundle->SetRewards(offer.offersSettings->PaidRewards);
    popup->freeBundle->SetRewards(offer.offersSettings->FreeRewards);
    popup->ConnectBuyButton(offer.offersSettings->ProductId, popup->paidBundle->button);
    popup->plusLabel->SetAlpha(0);  // Reveal() shows it after both bundles

    model.OnShown();
    return popup;
}

// Shows both bundles empty, then their rewards, and at the end the plus sign between them.
Routine OnePlusOneOfferPopup::Reveal() {
    for (auto& bundle : {paidBundle, freeBundle}) {
        co_await bundle->ShowButton();
        co_await bundle->ShowList();
    }
    for (auto& bundle : {paidBundle, freeBundle})
        co_await bundle->ShowRewards();
    co_await Seconds(0.05);
    TweenExtensions::DOSafeFade(plusLabel, 1, 0.15f);
}

void OnePlusOneOfferPopup::OnFreeButtonClicked() { Toast::ShowTerm("OnePlusOneOffer/one_plus_one_popup_buy_to_get_free_toast"); }

std::optional<std::string> OnePlusOneOfferBtnController::FindTimeLabel() const {
    auto& model = OnePlusOneOfferModel::Instance();
    return FormatRemainingTime(model.IsOfferActive(), model.Offer() ? model.Offer()->endTimestamp : 0);
}

// When the player comes home from a level, opens the offer by itself if it is time for that.
static Routine OpenOnePlusOneOffer(Ref<HomeScreenController> home, LevelOutcome outcome) {
    if (!outcome.level)
        co_return;

    auto canOpen = [] { return OnePlusOneOfferModel::Instance().CanShow(); };
    auto open = [] { OnePlusOneOfferPopup::Show(PaymentReason::OnePlusOneOfferForced); };
    co_await home->OpenWhenPlayerIsFree(canOpen, open);
}
HOME_STEP(Offers, OpenOnePlusOneOffer)
