#include "View/Common/BuyExtraCardsAmountController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/Log.h"

COMPONENT(BuyExtraCardsAmountController, Component, imgAmount, newImgAmount, wildcard, newAmountHolder, initialDelay)

std::string BuyExtraCardsAmountController::GetAmountImageSpriteName(int amount) { return Compose("buy_cards_plus_", amount); }

void BuyExtraCardsAmountController::OnStarted() {
    if (newAmountHolder)
        _newAmountHolderLocPos = newAmountHolder->LocalPosition();
}

void BuyExtraCardsAmountController::SetAmount(int amount, bool showWildcard) {
    _amount = amount;
    if (wildcard)
        wildcard->SetActive(showWildcard);
    if (!_animation.IsRunning())
        ShowAmount(amount);
}

void BuyExtraCardsAmountController::ShowAmount(int amount) { imgAmount->SetSprite(GetAmountImageSpriteName(amount)); }

// Shows how many extra cards the player can buy for the level. If there are more than usual, begins with the usual number, and animates
// once how the others are added.
void BuyExtraCardsAmountController::ShowWithNewAmount(int amount, bool showWildcard) {
    if (_animation.IsRunning())
        return;

    int usualAmount = EconomySettings::Instance().ExtraMovesCardCount;
    bool shouldAnimate = amount > usualAmount && newAmountHolder && !_animated;
    SetAmount(amount, showWildcard);
    if (!shouldAnimate)
        return;

    ShowAmount(usualAmount);
    _animation = StartRoutine(Animate(amount - usualAmount));
}

// The additional cards appear as a number of their own, which then joins the usual number.
Routine BuyExtraCardsAmountController::Animate(int difference) {
    newAmountHolder->SetActive(true);
    newAmountHolder->SetLocalScale(0);
    newImgAmount->SetSprite(GetAmountImageSpriteName(difference));

    // Show the whole amount even if the animation is interrupted.
    Finally showWholeAmount([this] {
        _animated = true;
        newAmountHolder->SetActive(false);
        ShowAmount(_amount);
    });

    co_await Seconds(initialDelay);
    co_await Tween::Scale(newAmountHolder, 1.2f, 0.3f);
    co_await Tween::Scale(newAmountHolder, 1.05f, 0.1f);
    co_await Tween::Scale(newAmountHolder, 1.2f, 0.1f);
    co_await Seconds(0.2);
    Tween::Scale(newAmountHolder, 0.85f, 0.3f);
    co_await Tween::LocalMove(newAmountHolder, imgAmount->Object().LocalPosition(), 0.3f).Ease(Ease::Linear);
    TweenExtensions::DOFullScale(imgAmount->Object(), {1.1f, 1.1f, 1.1f}, 0.2f, 0.1f);
}

void BuyExtraCardsAmountController::ResetAnimation() {
    _animation.Stop();
    _animated = false;
    if (newAmountHolder)
        newAmountHolder->SetLocalPosition(_newAmountHolderLocPos);
}
