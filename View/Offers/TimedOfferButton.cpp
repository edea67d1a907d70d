#include "View/Offers/TimedOfferButton.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Model/Payments/PaymentModel.h"
#include "Utility/Time/TimeUtil.h"

COMPONENT(TimedOfferButton, Component, timerLabel)

void TimedOfferButton::OnCreated() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &TimedOfferButton::Refresh);
    PaymentModel::Instance().OnSuccess.Subscribe(*this, [this](auto&, auto&) { Refresh(); });
    Refresh();
}

// Shows the time that is left for the offer. When the offer is gone, hides the button for good.
void TimedOfferButton::Refresh() {
    auto timeText = Object().IsActiveSelf() ? FindTimeLabel() : std::nullopt;
    Object().SetActive(timeText.has_value());
    if (!timeText)
        return;

    timerLabel->SetText(*timeText);
    timerLabel->Object().Parent()->SetActive(!timeText->empty());
}

std::optional<std::string> TimedOfferButton::FormatRemainingTime(bool isOffered, int64_t endTimestamp) {
    if (!isOffered)
        return std::nullopt;
    return TimeUtil::GetRemainingTimeNumberString(endTimestamp);
}
