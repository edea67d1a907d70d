#include "View/Shop/ShopPiggyBankRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/PiggyBank/PiggyBankModel.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/PiggyBank/PiggyBankPopup.h"

COMPONENT(ShopPiggyBankRenderer, ShopProductRenderer, image, coinsLabel, buyLabel, OnClick)

void ShopPiggyBankRenderer::Initialize(PaymentReason paymentReason) {
    _paymentReason = paymentReason;
    auto& pig = *PiggyBankModel::Instance().State();
    image->SetSprite(Compose("piggy_bank_lvl", pig.currentLevel));
    coinsLabel->SetText(ShopUtil::GetCoinAmountLabel(pig.coinsStored));
    buyLabel->SetText(ShopUtil::GetPriceLabel(pig.CurrentLevelProductId()));
}

void ShopPiggyBankRenderer::OnClick() { PiggyBankPopup::StartPurchaseFlow(_paymentReason); }
