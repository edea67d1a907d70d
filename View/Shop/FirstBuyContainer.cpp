#include "View/Shop/FirstBuyContainer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Model/Payments/PaymentModel.h"
#include "View/Common/ShopUtil.h"

COMPONENT(FirstBuyContainer, Component, firstBuyLabel, coinsLabel, coinImage, flipPeriod)

void FirstBuyContainer::Initialize(int32_t amount, int index) {
    Object().SetActive(true);
    coinsLabel->SetText("+" + ShopUtil::GetCoinAmountLabel(amount));
    coinsLabel->SetAlpha(0);
    PaymentModel::Instance().OnFirstPurchase.Subscribe(*this, [this](auto&) { Object().SetActive(false); });
    StartRoutine(TakeTurns(static_cast<float>(index) * 0.15f + 2));
    StartRoutine(Flip());
}

Routine FirstBuyContainer::TakeTurns(float delay) {
    co_await Seconds(delay);
    while (true) {
        co_await Change(firstBuyLabel, coinsLabel);
        co_await Seconds(4.5);
        co_await Change(coinsLabel, firstBuyLabel);
        co_await Seconds(4.5);
    }
}

// Moves one text out to the right, and the other in from the left.
Routine FirstBuyContainer::Change(Ref<Label> from, Ref<Label> to) {
    constexpr Vector3 Way{50, 0, 0};
    auto place = from->Object().LocalPosition();
    TweenExtensions::DOSafeFade(from, 0, 0.2f);
    Tween::LocalMove(from->Object(), place + Way, 0.4f);
    co_await Seconds(0.2);
    to->Object().SetLocalPosition(place - Way);
    TweenExtensions::DOSafeFade(to, 1, 0.2f);
    co_await Tween::LocalMove(to->Object(), place, 0.4f);
}

Routine FirstBuyContainer::Flip() {
    while (true) {
        co_await Seconds(flipPeriod);
        auto scale = coinImage->Object().LocalScale();
        coinImage->Object().SetLocalScale({-scale.x, scale.y, scale.z});
    }
}
