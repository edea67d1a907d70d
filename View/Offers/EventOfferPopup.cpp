#include "View/Offers/EventOfferPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Records/Payments/PaymentReason.h"
#include "Utility/Time/GameTime.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/Rewards/RewardsPopup.h"
#include "View/Shop/ShopOfferRenderer.h"

COMPONENT(EventOfferPopup, Popup, offerRenderer, buyHolder, timeLabel)
COMPONENT(EventOfferButton, TimedOfferButton, popup, spinning, OnClick)

// ---- Popup

Ref<EventOfferPopup> EventOfferPopup::Show(std::string_view path, const ShopOffer& offer) {
    auto popup = FromTemplate<EventOfferPopup>(path);
    popup->_offer = offer;
    popup->offerRenderer->Initialize(popup->_offer, PaymentReason::HomeScreenOpen, 0);
    return popup;
}

void EventOfferPopup::OnStart() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &EventOfferPopup::UpdateTime);
    PaymentModel::Instance().OnSuccess.Subscribe(*this, &EventOfferPopup::OnBoughtSuccess);
    UpdateTime();
}

// Hides the button to buy when the event is over, because the gifts are only useful during the event.
void EventOfferPopup::UpdateTime() {
    bool isOver = _offer.endTimestamp <= GameTime::UtcNowTimestamp();
    timeLabel->SetText(isOver ? Words::Translate("timer_expired") : TimeUtil::GetRemainingTimeFormattedString(_offer.endTimestamp));
    buyHolder->SetActive(!isOver);
}

// The player has bought the offer: shows its rewards, and closes the popup.
void EventOfferPopup::OnBoughtSuccess(const StoreTransaction& transaction, const Rewards& rewards) {
    if (transaction.ProductId != _offer.ProductId)
        return;

    PaymentModel::Instance().MarkSeen();  // otherwise the home screen would show this purchase again
    RewardsPopup::Show(rewards, MainScreenController::Instance->homeScreen->header, {.term = _offer.TitleKey, .animate = false});
    Close();
}

// ---- Button

// A part of the button turns twice every few seconds, to attract attention.
void EventOfferButton::OnStarted() {
    if (!spinning)
        return;

    auto spin = Tween::Sequence().On(*spinning);
    spin.AppendInterval(5);
    spin.Append(Tween::Rotate(spinning, {0, 0, -720}, 1, RotateMode::AddWorld));
    spin.Loop(-1);
}

std::optional<std::string> EventOfferButton::FindTimeLabel() const {
    auto* offer = FindOffer();
    return FormatRemainingTime(offer, offer ? offer->endTimestamp : 0);
}

void EventOfferButton::OnClick() {
    if (auto* offer = FindOffer())
        EventOfferPopup::Show(popup, *offer);
}
