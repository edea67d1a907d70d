#include "View/Shop/ExtraCardsOfferRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/Economy/ShopSettings.h"
#include "View/Common/ShopUtil.h"

COMPONENT(ExtraCardsOfferRenderer, ShopProductRenderer, amountController, title, priceLabel, OnClick)

void ExtraCardsOfferRenderer::Initialize(const ExtraCardsOffer& offer, int amount, PaymentReason paymentReason) {
    _productId = offer.ProductId;
    _paymentReason = paymentReason;
    amountController->SetAmount(amount, /*showWildcard=*/false);
    title->SetParameter("moves", std::to_string(amount));
    priceLabel->SetText(ShopUtil::GetPriceLabel(offer.ProductId));
}
