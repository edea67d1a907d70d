#pragma once

#include "Engine/Scene/Component.h"

enum class PaymentReason : int32_t;

// Something that is sold for real money: a row of the shop, or an offer in another popup.
class ShopProductRenderer : public Component {
public:
    // What that brings, the model of the product knows.
    static void Buy(std::string_view productId, PaymentReason paymentReason);

protected:
    void Buy(std::string_view productId) { Buy(productId, _paymentReason); }

    PaymentReason _paymentReason{};
};
