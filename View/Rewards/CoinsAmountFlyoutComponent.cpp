#include "View/Rewards/CoinsAmountFlyoutComponent.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"

COMPONENT(CoinsAmountFlyoutComponent, Component, countLabel, startDelay, autoStartAnimation, autoDestroy)

void CoinsAmountFlyoutComponent::SetAmount(int32_t amount) { SetAmount(Compose("+", ShopUtil::GetCoinAmountLabel(amount))); }

void CoinsAmountFlyoutComponent::OnStarted() {
    if (autoStartAnimation)
        StartRoutine(AnimationFlow());
}

// Stays in front of everything that flies past.
void CoinsAmountFlyoutComponent::OnUpdate() { Object().MoveToFront(); }

void CoinsAmountFlyoutComponent::Hide() {
    countLabel->SetAlpha(0);
    countLabel->Object().SetLocalScale(0);
}

// Shows the text, for example "+40", which rises slowly and fades.
Routine CoinsAmountFlyoutComponent::AnimationFlow() {
    Hide();
    co_await Seconds(startDelay);

    TweenExtensions::DOSafeFade(countLabel, 1, 0.8f).Ease(Ease::Linear);
    Tween::Scale(countLabel->Object(), 1, 0.4f);
    Tween::LocalMoveY(Object(), 100, 2).Relative().Ease(Ease::Linear);

    co_await Seconds(1.2);
    co_await TweenExtensions::DOSafeFade(countLabel, 0, 1);
    if (autoDestroy)
        Object().Destroy();
}
