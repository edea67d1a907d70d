#include "View/Shop/ShopPiggyBankRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/PiggyBank/PiggyBankModel.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/PiggyBank/PiggyBankPopup.h"

COMPONENT(ShopPiggyBankRenderer, ShopProductRenderer, image, coinsLabel, buyLabel, OnClick)

void ShopPiggyBankRenderer::Initialize(PaymentReason paymentReason) {
    _paymentReason = paymentReason;
    auto& piggyBank = *PiggyBankModel::Instance().State();
    image->SetSprite(Compose("piggy_bank_lvl", piggyBank.currentLevel));
    coinsLabel->SetText(ShopUtil::GetCoinAmountLabel(piggyBank.coinsStored));
    buyLabel->SetText(ShopUtil::GetPriceLabel(piggyBank.CurrentLevelProductId()));
}

void ShopPiggyBankRenderer::OnClick() { PiggyBankPopup::StartPurchaseFlow(_paymentReason); }
