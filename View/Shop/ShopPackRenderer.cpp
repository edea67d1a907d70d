#include "View/Shop/ShopPackRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Model/Payments/PaymentModel.h"
#include "Settings/Economy/ShopSettings.h"
#include "View/Common/ShopUtil.h"

COMPONENT(ShopPackRenderer, ShopProductRenderer, image, amountLabel, priceLabel, firstBuy, OnClick)
COMPONENT(ShopPacksHolder, Component, separator, packs, group, packTemplate)

template <class Pack>
void ShopPackRenderer::Show(const Pack& pack, PaymentReason paymentReason) {
    _productId = pack.ProductId;
    _paymentReason = paymentReason;
    image->SetSprite(pack.ImageId);
    amountLabel->SetText(ShopUtil::GetCoinAmountLabel(pack.Amount));
    priceLabel->SetText(ShopUtil::GetPriceLabel(pack.ProductId));
}

void ShopPackRenderer::Initialize(const GoldPack& pack, PaymentReason paymentReason, int index) {
    Show(pack, paymentReason);
    if (pack.FirstBuyAmount != 0 && !PaymentModel::HadAnyPurchases())
        firstBuy->Initialize(pack.FirstBuyAmount, index);
}

void ShopPackRenderer::Initialize(const SkipItPack& pack, PaymentReason paymentReason) { Show(pack, paymentReason); }

Ref<ShopPackRenderer> ShopPacksHolder::AddPack() { return SceneObject::FromTemplate(packTemplate, packs)->Get<ShopPackRenderer>(); }

void ShopPacksHolder::ShowCoins(bool isBasic, bool hasHeading, PaymentReason paymentReason) {
    constexpr int BasicPacks = 3;
    separator->SetActive(hasHeading);
    int index = 0;
    for (auto& pack : ShopSettings::Instance().GoldPacks)
        if (!isBasic || index < BasicPacks)
            AddPack()->Initialize(pack, paymentReason, index++);
    group->alpha = 0;
    TweenExtensions::DoGroupFade(group, 1, 0.6f).Delay(0.8f);
}

void ShopPacksHolder::ShowSkipIts(PaymentReason paymentReason) {
    for (auto& pack : ShopSettings::Instance().SkipItPacks)
        AddPack()->Initialize(pack, paymentReason);
}
