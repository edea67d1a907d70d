#pragma once

#include "Engine/Scene/Component.h"

enum class PaymentReason : int32_t;

// Base of everything that is sold for real money: the rows of the shop, and offers in other popups.
class ShopProductRenderer : public Component {
public:
    // Starts a purchase. The model that sells the product gives the player its contents.
    static void Buy(std::string_view productId, PaymentReason paymentReason);

protected:
    void Buy(std::string_view productId) { Buy(productId, _paymentReason); }

    PaymentReason _paymentReason{};
};
