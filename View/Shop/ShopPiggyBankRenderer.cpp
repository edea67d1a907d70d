#include "View/Shop/ShopPiggyBankRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/PiggyBank/PiggyBankModel.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/Payments/PaymentConnectionPopup.h"
#include "View/PiggyBank/PiggyBankPurchase.h"

COMPONENT(ShopPiggyBankRenderer, Component, image, coinsLabel, buyLabel, OnClick)

void ShopPiggyBankRenderer::Initialize(PaymentReason paymentReason) {
    _paymentReason = paymentReason;
    auto& pig = *PiggyBankModel::Instance().State();
    image->SetSprite(Compose("piggy_bank_lvl", pig.currentLevel));
    coinsLabel->SetText(ShopUtil::GetCoinAmountLabel(pig.coinsStored));
    buyLabel->SetText(ShopUtil::GetPriceLabel(pig.CurrentLevelProductId()));
}

// One purchase at a time, whatever else is tapped meanwhile.
void ShopPiggyBankRenderer::OnClick() {
    if (!PopupManager::Instance().GetPopup<PaymentConnectionPopup>())
        PiggyBankPurchase::Start(_paymentReason, nullptr);
}
