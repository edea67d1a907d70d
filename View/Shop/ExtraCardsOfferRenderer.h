#pragma once

#include "Engine/Text/Label.h"
#include "View/Common/BuyExtraCardsAmountController.h"
#include "View/Shop/ShopProductRenderer.h"

struct ExtraCardsOffer;

// Sells extra cards for the current level for real money.
class ExtraCardsOfferRenderer : public ShopProductRenderer {
public:
    Ref<BuyExtraCardsAmountController> amountController;
    Ref<Label> title, priceLabel;

    void Initialize(const ExtraCardsOffer& offer, int amount, PaymentReason paymentReason);

private:
    void OnClick() { Buy(_productId); }

    std::string _productId;
};
