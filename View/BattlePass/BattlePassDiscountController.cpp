#include "View/BattlePass/BattlePassDiscountController.h"

#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Model/Payments/PaymentModel.h"
#include "Services/Store/ProductCatalogue.h"
#include "Settings/Economy/EconomySettings.h"
#include "Utility/Log.h"

COMPONENT(BattlePassDiscountController, Component, lblDiscount)

void BattlePassDiscountController::OnCreated() {
    BattlePassModel::Instance().ModelUpdated.Subscribe(*this, &BattlePassDiscountController::UpdateView);
    UpdateView();
}

// Shows how much the gifts that come at once with the Season Pass are worth, in percent of its price, such as "250%". Hides itself if they
// are worth less than the price.
void BattlePassDiscountController::UpdateView() {
    auto& pass = BattlePassModel::Instance();
    auto* product = pass.Settings() ? PaymentModel::FindDefinedProduct(pass.Settings()->productId) : nullptr;
    double price = product ? product->baseValueInDollars : 0;
    double giftValue = product && !pass.HasPass() ? CalculatePremiumValue() : 0;

    bool isWorthIt = price > 0 && giftValue > price;
    Object().SetActive(isWorthIt);
    if (isWorthIt)
        lblDiscount->SetText(Compose(static_cast<int>(giftValue / price * 100), '%'));
}

// Returns the value in dollars of all paid gifts that the player has reached already.
double BattlePassDiscountController::CalculatePremiumValue() {
    auto& pass = BattlePassModel::Instance();
    auto& economy = EconomySettings::Instance();

    double value = 0;
    int step = 0;
    for (auto& milestone : pass.Settings()->milestones) {
        bool isReached = step < pass.CurrentRewardIndex();
        if (isReached)
            value += economy.ConvertCoinsToDollars(economy.GetValueInCost(milestone.premiumReward));
        ++step;
    }
    return value;
}
