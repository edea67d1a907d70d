#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "Records/Payments/PaymentReason.h"

// A full pig, in the shop.
class ShopPiggyBankRenderer : public Component {
public:
    Ref<AtlasImage> image;
    Ref<Label> coinsLabel, buyLabel;

    void Initialize(PaymentReason paymentReason);

private:
    void OnClick();

    PaymentReason _paymentReason{};
};
