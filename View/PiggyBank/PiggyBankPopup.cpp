#include "View/PiggyBank/PiggyBankPopup.h"

#include "Engine/Singletons/KilnTimerSingleton.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/PiggyBank/PiggyBankModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/TimeUtil.h"
#include "Utility/Words.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/Home/HomeScreenController.h"
#include "View/Home/MainScreenController.h"
#include "View/LiveEvents/LiveEventPopups.h"
#include "View/PiggyBank/PiggyBankRewardPopup.h"
#include "View/Shop/ShopProductRenderer.h"

COMPONENT(PiggyBankPopup, Popup, timeLabel, descriptionLabel, progressBarText, buttonText, piggyBankImage, buttonLockIcon, progressSlider,
          OnBuyButtonClick, OnInfoButtonClicked)

Ref<PiggyBankPopup> PiggyBankPopup::Show(PaymentReason paymentReason) {
    if (!PiggyBankModel::Instance().HasEvent())
        return {};
    auto popup = FromTemplate<PiggyBankPopup>("UI/HomeScreen/Offers/PiggyBankPopup");
    popup->Initialize(paymentReason);
    return popup;
}

void PiggyBankPopup::Initialize(PaymentReason paymentReason) {
    _paymentReason = paymentReason;
    auto& model = PiggyBankModel::Instance();
    auto& pig = *model.State();
    auto lastShown = pig.shownState;
    model.Watch(*this);
    model.MarkShown();

    _goal = pig.CurrentLevelCoinsGoal();
    piggyBankImage->SetSprite(Compose("piggy_bank_lvl", pig.currentLevel));
    descriptionLabel->SetTerm(pig.IsPiggyBankFull() ? "PiggyBank/description_full" : "PiggyBank/description_non_full");
    buttonText->SetText(StringExtensions::SwapPlaceholders(Words::Translate("PiggyBank/button_title"),
                                                           {ShopUtil::GetPriceLabel(pig.CurrentLevelProductId(), "${0}")}));
    UpdateTime();

    int64_t before = !lastShown ? pig.coinsStored : lastShown->lastShownLevel == pig.currentLevel ? lastShown->lastShownCoinsStored : 0;
    ShowCoins(before);
    if (before != pig.coinsStored)
        TweenExtensions::AnimateProgress(*this, static_cast<int>(before), static_cast<int>(pig.coinsStored), 0.5f,
                                         {*this, [this](int coins) { ShowCoins(coins); }})
            .Ease(Ease::OutQuad)
            .Delay(0.4f);

    if (pig.IsPiggyBankFull() && (!lastShown || lastShown->notCompletedOnShowing))
        OpenLock();
    else
        buttonLockIcon->Object().SetActive(!pig.IsPiggyBankFull());
}

void PiggyBankPopup::OnStart() {
    KilnTimerSingleton::Instance().SecondsTick.Subscribe(*this, &PiggyBankPopup::UpdateTime);
    PiggyBankModel::Instance().OnPiggyBankLevelBought.Subscribe(*this, &PiggyBankPopup::OnPigBought);
}

std::string PiggyBankPopup::GetTimeLabel() {
    auto left = TimeUtil::GetRemainingTime(PiggyBankModel::Instance().State()->endTimestamp);
    return left.TotalDays() >= 1 ? TimeUtil::GetRemainingTimeFormattedString(left) : TimeUtil::GetTimeRemainingNumbersOnly(left);
}

void PiggyBankPopup::UpdateTime() {
    timeLabel->SetText(PiggyBankModel::Instance().IsActive() ? GetTimeLabel() : Words::Translate("timer_expired"));
}

void PiggyBankPopup::ShowCoins(int64_t coins) {
    progressBarText->SetText(Compose(ShopUtil::GetCoinAmountLabel(coins), "/", ShopUtil::GetCoinAmountLabel(_goal)));
    progressSlider->SetValue(_goal > 0 ? static_cast<float>(coins) / static_cast<float>(_goal) : 0);
}

void PiggyBankPopup::OpenLock() {
    Tween::Scale(buttonLockIcon->Object(), 1.5f, 0.2f).Ease(Ease::OutSine).Delay(0.4f);
    TweenExtensions::DOSafeFade(buttonLockIcon, 0, 0.3f).Ease(Ease::OutSine).Delay(0.4f);
}

void PiggyBankPopup::OnInfoButtonClicked() { LiveEventTutorialPopup::ShowInsteadOf(*this, "UI/Popup/LiveEvents/PiggyBankTutorial"); }

// ---- Selling

// Asks the model again, because the server may have sent another piggy bank since the popup was opened.
void PiggyBankPopup::StartPurchaseFlow(PaymentReason paymentReason) {
    auto& model = PiggyBankModel::Instance();
    if (!model.HasEvent() || !model.State()->IsPiggyBankFull())
        return Toast::ShowTerm("PiggyBank/piggy_bank_not_full_toast");
    ShopProductRenderer::Buy(model.State()->CurrentLevelProductId(), paymentReason);
}

// Opens the popup for the next piggy bank after the coins of the bought one have been shown.
static Routine ShowNextPig(Ref<HomeScreenController> home, Ref<PiggyBankRewardPopup> reward) {
    co_await UntilDestroyed(reward);
    co_await home->OpenByItself([] { return PiggyBankModel::Instance().IsActive(); },
                                [] { PiggyBankPopup::Show(PaymentReason::PiggyBankHomeScreen); });
}

void PiggyBankPopup::OnPigBought(const PiggyBankLevel& pig) {
    Close();
    auto home = MainScreenController::Instance->homeScreen;
    home->StartRoutine(ShowNextPig(home, PiggyBankRewardPopup::Show(pig, home->header)));
}
