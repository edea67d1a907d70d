#include "View/Shop/FirstBuyContainer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Model/Payments/PaymentModel.h"
#include "View/Common/ShopUtil.h"

COMPONENT(FirstBuyContainer, Component, firstBuyLabel, coinsLabel, coinImage, flipPeriod)

// Promises extra coins with the player's first purchase, in two texts that alternate.
void FirstBuyContainer::Initialize(int32_t amount, int index) {
    Object().SetActive(true);
    coinsLabel->SetText("+" + ShopUtil::GetCoinAmountLabel(amount));
    coinsLabel->SetAlpha(0);
    PaymentModel::Instance().OnFirstPurchase.Subscribe(*this, [this](auto&) { Object().SetActive(false); });

    float delay = static_cast<float>(index) * 0.15f + 2;  // further down in a list, the texts change later
    StartRoutine(AlternateLabels(delay));
    StartRoutine(FlipCoin());
}

Routine FirstBuyContainer::AlternateLabels(float delay) {
    co_await Seconds(delay);
    while (true) {
        co_await ReplaceLabel(firstBuyLabel, coinsLabel);
        co_await Seconds(4.5);
        co_await ReplaceLabel(coinsLabel, firstBuyLabel);
        co_await Seconds(4.5);
    }
}

// Moves one text out to the right, and the other in from the left.
Routine FirstBuyContainer::ReplaceLabel(Ref<Label> oldLabel, Ref<Label> newLabel) {
    constexpr Vector3 Distance{50, 0, 0};
    auto position = oldLabel->Object().LocalPosition();
    TweenExtensions::DOSafeFade(oldLabel, 0, 0.2f);
    Tween::LocalMove(oldLabel->Object(), position + Distance, 0.4f);
    co_await Seconds(0.2);

    newLabel->Object().SetLocalPosition(position - Distance);
    TweenExtensions::DOSafeFade(newLabel, 1, 0.2f);
    co_await Tween::LocalMove(newLabel->Object(), position, 0.4f);
}

Routine FirstBuyContainer::FlipCoin() {
    while (true) {
        co_await Seconds(flipPeriod);
        auto scale = coinImage->Object().LocalScale();  // a negative x mirrors the coin
        coinImage->Object().SetLocalScale({-scale.x, scale.y, scale.z});
    }
}
