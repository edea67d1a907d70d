#include "View/Offers/ThreeWayOfferPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/Offers/ThreeWayOfferModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"

COMPONENT(ThreeWayOfferPopup, BundleOfferPopup, offerViews, allOffers, buyAllOffersButton, discountLabel)
COMPONENT(ThreeWayOfferBtnController, TimedOfferButton, OnClick)

// Sells up to three bundles, one by one or all together for less. Returns an empty Ref if the offer is over.
Ref<ThreeWayOfferPopup> ThreeWayOfferPopup::Show(PaymentReason paymentReason) {
    auto& model = ThreeWayOfferModel::Instance();
    if (!model.IsOfferActive())
        return {};

    auto& offer = *model.Offer();
    auto popup = FromTemplate<ThreeWayOfferPopup>("UI/HomeScreen/Offers/ThreeWayOfferPopup");
    popup->Initialize(offer.endTimestamp, paymentReason);

    auto& bundles = offer.offersSettings->OfferSettings;
    auto& views = popup->offerViews;
    while (views.size() > bundles.size()) {  // hides places without a bundle
        views.back()->Object().SetActive(false);
        views.pop_back();
    }
    for (size_t i = 0; i < views.size(); ++i) {
        views[i]->SetRewards(bundles[i].Rewards);
        popup->ConnectBuyButton(bundles[i].ProductId, views[i]->button);
    }

    auto& allBundles = offer.offersSettings->AllOffersSettings;
    popup->ConnectBuyButton(allBundles.ProductId, popup->buyAllOffersButton);
    popup->discountLabel->SetText(StringExtensions::SwapPlaceholders(
        Words::Translate("ThreeWayOffer/three_way_offer_popup_all_three_offers_discount"), {std::to_string(allBundles.DiscountAmount)}));
    // Put the offer for all bundles below the screen. Reveal() lets it slide in after the single bundles.
    popup->_allOffersPosition = popup->allOffers->AnchoredPosition();
    popup->allOffers->SetAnchoredPosition(popup->_allOffersPosition - Vector2{0, popup->Object().Size().y / 2});

    model.OnShown();
    return popup;
}

// Reveals the bundles one after the other. Then the button for all together slides in from below.
Routine ThreeWayOfferPopup::Reveal() {
    for (auto& bundle : offerViews) {
        co_await bundle->ShowButton();
        co_await bundle->ShowList();
        co_await bundle->ShowRewards();
    }
    Tween::AnchoredMove(allOffers, _allOffersPosition, 0.3f);
}

std::optional<std::string> ThreeWayOfferBtnController::FindTimeLabel() const {
    auto& model = ThreeWayOfferModel::Instance();
    return FormatRemainingTime(model.IsOfferActive(), model.Offer() ? model.Offer()->endTimestamp : 0);
}

// When the player comes home from a level, opens the offer by itself if it is time for that.
static Routine OpenThreeWayOffer(Ref<HomeScreenController> home, LevelOutcome outcome) {
    if (!outcome.level)
        co_return;

    auto canOpen = [] { return ThreeWayOfferModel::Instance().CanShow(); };
    auto open = [] { ThreeWayOfferPopup::Show(PaymentReason::ThreeWayOfferForced); };
    co_await home->OpenWhenPlayerIsFree(canOpen, open);
}
HOME_STEP(Offers, OpenThreeWayOffer)
