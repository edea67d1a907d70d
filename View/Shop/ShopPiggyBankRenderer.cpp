#include "View/Shop/ShopPiggyBankRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/PiggyBank/PiggyBankModel.h"
#include "Utility/Log.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"

COMPONENT(ShopPiggyBankRenderer, ShopProductRenderer, image, coinsLabel, buyLabel, OnClick)

void ShopPiggyBankRenderer::Initialize(PaymentReason paymentReason) {
    _paymentReason = paymentReason;
    auto& pig = *PiggyBankModel::Instance().State();
    image->SetSprite(Compose("piggy_bank_lvl", pig.currentLevel));
    coinsLabel->SetText(ShopUtil::GetCoinAmountLabel(pig.coinsStored));
    buyLabel->SetText(ShopUtil::GetPriceLabel(pig.CurrentLevelProductId()));
}

// News may have brought another pig since the shop was opened.
void ShopPiggyBankRenderer::OnClick() {
    auto& pig = PiggyBankModel::Instance();
    if (!pig.HasEvent() || !pig.State()->IsPiggyBankFull())
        return Toast::ShowTerm("PiggyBank/piggy_bank_not_full_toast");
    Buy(pig.State()->CurrentLevelProductId());
}
