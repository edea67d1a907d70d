#include "View/PiggyBank/PiggyBankPurchase.h"

#include "Features/PiggyBank/PiggyBankModel.h"
#include "Model/Payments/PaymentModel.h"
#include "View/Common/Toast.h"
#include "View/Payments/PaymentConnectionPopup.h"

void PiggyBankPurchase::Start(PaymentReason paymentReason, Callback<bool> onComplete) {
    auto& pig = PiggyBankModel::Instance();
    bool isFull = pig.HasEvent() && pig.State()->IsPiggyBankFull();
    auto productId = isFull ? pig.State()->CurrentLevelProductId() : std::string();
    if (isFull && PaymentModel::Instance().GetByProductId(productId))
        return PaymentConnectionPopup::Show(productId, std::move(onComplete), paymentReason);
    Toast::ShowTerm(isFull ? "payment_product_available" : "PiggyBank/piggy_bank_not_full_toast");
    onComplete(false);
}
