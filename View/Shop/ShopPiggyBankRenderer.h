#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Shop/ShopProductRenderer.h"

// Sells a full piggy bank in the shop.
class ShopPiggyBankRenderer : public ShopProductRenderer {
public:
    Ref<AtlasImage> image;
    Ref<Label> coinsLabel, buyLabel;

    void Initialize(PaymentReason paymentReason);

private:
    void OnClick();
};
