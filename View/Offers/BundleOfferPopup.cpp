#include "View/Offers/BundleOfferPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Contains.h"
#include "View/Common/ShopUtil.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Payments/PaymentConnectionPopup.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(BundleOfferPopup, Popup, remainingTimeLabel, popupBackgroundImage, group, CloseAndAnimate)

void BundleOfferPopup::Initialize(int64_t endTimestamp, PaymentReason paymentReason) {
    _endTimestamp = endTimestamp;
    _paymentReason = paymentReason;
    popupBackgroundImage->SetAlpha(0);
    ShowTime();
}

// Fades in the background, then reveals the bundles one after the other.
void BundleOfferPopup::OnStart() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &BundleOfferPopup::ShowTime);
    PaymentModel::Instance().OnSuccess.Subscribe(*this, &BundleOfferPopup::OnBoughtSuccess);
    StartRoutine([this]() -> Routine {
        co_await TweenExtensions::DOSafeFade(popupBackgroundImage, 1, 0.3f);
        co_await Reveal();
    });
}

void BundleOfferPopup::ShowTime() { remainingTimeLabel->SetText(GetEventTimeLabel(_endTimestamp)); }

// Lets the button show the price of a bundle and sell it.
void BundleOfferPopup::ConnectBuyButton(std::string productId, Ref<ButtonAl> button) {
    _products.push_back(productId);
    button->Title->SetText(ShopUtil::GetPriceLabel(productId, "${0}"));
    button->click.Subscribe(*this, [this, productId] { Buy(productId); });
}

void BundleOfferPopup::Buy(std::string_view productId) {
    if (!_fadingOut.IsRunning())
        PaymentConnectionPopup::Show(productId, _paymentReason);
}

// The player has bought one of the bundles: shows its rewards, and closes the popup.
void BundleOfferPopup::OnBoughtSuccess(const StoreTransaction& transaction, const Rewards& rewards) {
    bool isSoldHere = Contains(_products, transaction.ProductId);
    if (!isSoldHere)
        return;

    PaymentModel::Instance().MarkSeen();  // otherwise the home screen would show this purchase again
    RewardsPopup::Show(Reward::MergeRewards(rewards), MainScreenController::Instance->homeScreen->header,
                       {.term = TitleTerm(), .animate = false});
    CloseAndAnimate();
}

void BundleOfferPopup::CloseAndAnimate() {
    if (!_fadingOut.IsRunning())
        _fadingOut = StartRoutine(FadeOut());
}

Routine BundleOfferPopup::FadeOut() {
    co_await TweenExtensions::DoGroupFade(group, 0, 0.3f);
    Close();
}
