#include "View/Shop/ShopPackRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Model/Payments/PaymentModel.h"
#include "Settings/Economy/ShopSettings.h"
#include "View/Common/ShopUtil.h"

#include <algorithm>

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

// Shows the packs of coins, or only the first three if `isBasic`. They fade in after the rows above have slid in.
void ShopPacksHolder::ShowCoins(bool isBasic, bool hasHeading, PaymentReason paymentReason) {
    separator->SetActive(hasHeading);

    constexpr size_t BasicPacks = 3;
    auto& goldPacks = ShopSettings::Instance().GoldPacks;
    size_t packCount = isBasic ? std::min(BasicPacks, goldPacks.size()) : goldPacks.size();
    for (size_t i = 0; i < packCount; ++i)
        AddPack()->Initialize(goldPacks[i], paymentReason, static_cast<int>(i));

    group->alpha = 0;
    TweenExtensions::DoGroupFade(group, 1, 0.6f).Delay(0.8f);
}

void ShopPacksHolder::ShowSkipIts(PaymentReason paymentReason) {
    for (auto& pack : ShopSettings::Instance().SkipItPacks)
        AddPack()->Initialize(pack, paymentReason);
}
