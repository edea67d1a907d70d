#include "View/Payments/PaymentConnectionPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Records/Payments/PaymentReason.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Store/ProductCatalogue.h"
#include "Utility/Log.h"
#include "View/Common/Toast.h"

COMPONENT(PaymentConnectionPopup, Popup, closeButton)

static void ShowPaymentDelay(const StoreTransaction& transaction) {
    Toast::ShowTerm(transaction.State == TransactionState::Purchased ? "payment_arrives_soon" : "payment_pending", 2, ToastPlace::Top);
}

bool PaymentConnectionPopup::Show(std::string_view productId, PaymentReason paymentReason) {
    auto& payments = PaymentModel::Instance();
    auto* product = payments.GetByProductId(productId);

    // An offer may have ended while its popup was open. Don't sell a product that no model would deliver.
    auto promise = PaymentResolverManager::FindPurchasePromise(productId);
    if (!product || !promise) {
        if (!product && payments.InitializedStore)
            LogWarning(Compose("The store doesn't sell ", productId, ": is it the PlatformId of a product in ProductCatalogue.json?"));
        // At the top, so that the toast doesn't cover the price.
        Toast::ShowTerm(product ? "payment_product_available" : "payment_failed", 2, ToastPlace::Top);
        return false;
    }

    // Don't sell the product more often than its offer allows. Count purchases that haven't been delivered yet, too, even if their payment
    // is still pending.
    auto pendingPurchases = PaymentModel::FindPendingPurchases(productId);
    if (static_cast<int>(pendingPurchases.size()) >= promise->left) {
        ShowPaymentDelay(pendingPurchases.back());
        return false;
    }

    auto popup = FromTemplate<PaymentConnectionPopup>("UI/Popup/PaymentConnectionPopup");
    popup->_product = *product;
    popup->_reason = paymentReason;
    payments.OnSuccess.Subscribe(*popup, &PaymentConnectionPopup::OnSuccess);
    payments.OnFailed.Subscribe(*popup, &PaymentConnectionPopup::OnFailed);
    payments.OnDelayed.Subscribe(*popup, &PaymentConnectionPopup::OnDelayed);
    payments.BuyProduct(popup->_product, paymentReason);
    return true;
}

void PaymentConnectionPopup::OnStart() {
    closeButton->SetActive(false);
    StartRoutine(ShowCloseButtonLater());
}

Routine PaymentConnectionPopup::ShowCloseButtonLater() {
    co_await Seconds(10);
    closeButton->SetActive(true);
}

void PaymentConnectionPopup::OnSuccess(const StoreTransaction& transaction, const Rewards&) {
    if (transaction.ProductId != _product.PlatformId)
        return;

    auto* definition = ProductCatalogue::Instance().Find(_product.Id);
    AnalyticsTracker::LogEvent("PaymentSuccess", {{"productId", _product.PlatformId},
                                                  {"reason", NameOf(_reason)},
                                                  {"price", definition ? definition->baseValueInDollars : _product.price}});
    Close();
}

void PaymentConnectionPopup::OnFailed(const StoreTransaction& transaction) {
    if (transaction.ProductId == _product.PlatformId)
        Close();
}

void PaymentConnectionPopup::OnDelayed(const StoreTransaction& transaction) {
    if (transaction.ProductId != _product.PlatformId)
        return;

    ShowPaymentDelay(transaction);
    Close();
}
