#pragma once

#include "Records/Payments/PaymentReason.h"
#include "Utility/Callback.h"

namespace PiggyBankPurchase {
// Sells the full pig. One that isn't full says so; the answer is whether it was bought.
void Start(PaymentReason paymentReason, Callback<bool> onComplete);
}  // namespace PiggyBankPurchase
