#include "View/PiggyBank/PiggyBankBtnController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/PiggyBank/PiggyBankModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Utility/Log.h"
#include "Utility/Words.h"
#include "View/Home/HomeOrder.h"
#include "View/Home/HomeScreenController.h"
#include "View/Rewards/CoinsAmountFlyoutComponent.h"

COMPONENT(PiggyBankBtnController, TimedOfferButton, piggyBankIcon, coinCollector, coinsAmountFlyoutComponent, OnClick)

void PiggyBankBtnController::Refresh() {
    TimedOfferButton::Refresh();
    if (Object().IsActiveSelf())
        piggyBankIcon->SetSprite(Compose("piggy_bank_lvl", PiggyBankModel::Instance().State()->currentLevel));
}

// The button shows the remaining time, or another text when the piggy bank is full and can be bought. Returns nothing if there is none,
// which hides the button.
std::optional<std::string> PiggyBankBtnController::FindTimeLabel() const {
    auto& model = PiggyBankModel::Instance();
    if (!model.IsActive())
        return std::nullopt;
    if (model.State()->IsPiggyBankFull())
        return Words::Translate("PiggyBank/home_screen_button_title");
    return PiggyBankPopup::GetTimeLabel();
}

Routine PiggyBankBtnController::DropCoins(int32_t coins) {
    coinCollector->CollectItem(coins);
    auto flyout = SceneObject::FromTemplate(coinsAmountFlyoutComponent, coinCollector->popHolder)->Get<CoinsAmountFlyoutComponent>();
    flyout->SetAmount(coins);
    co_await UntilDestroyed(flyout);
}

static bool ShouldOpen() {
    auto& model = PiggyBankModel::Instance();
    return model.IsActive() && model.State()->ShouldShow();
}

// After a level, opens the popup if the piggy bank is new or has become full, and also once a day. Otherwise lets the new coins drop into
// the button.
static Routine ShowPiggyBank(Ref<HomeScreenController> home, LevelOutcome outcome) {
    if (!outcome.level)
        co_return;

    if (ShouldOpen()) {
        co_await home->OpenWhenPlayerIsFree(&ShouldOpen, [] { PiggyBankPopup::Show(PaymentReason::PiggyBankForced); });
        co_return;
    }

    auto newCoins = static_cast<int32_t>(PiggyBankModel::Instance().CoinsAdded());
    if (newCoins <= 0)
        co_return;

    co_await home->WaitForPlayer();
    for (auto& button : home->icons->FindAll<PiggyBankBtnController>())
        co_await button->DropCoins(newCoins);
}
HOME_STEP(Offers, ShowPiggyBank)
