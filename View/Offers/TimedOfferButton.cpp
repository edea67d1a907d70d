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

void TimedOfferButton::Refresh() {
    auto time = Object().IsActiveSelf() ? FindTimeLabel() : std::nullopt;
    Object().SetActive(time.has_value());
    if (!time)
        return;
    timerLabel->SetText(*time);
    timerLabel->Object().Parent()->SetActive(!time->empty());
}

std::optional<std::string> TimedOfferButton::CountDown(bool isOffered, int64_t endTimestamp) {
    return isOffered ? std::optional(TimeUtil::GetRemainingTimeNumberString(endTimestamp)) : std::nullopt;
}
