#include "View/Payments/PaymentConnectionPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Records/Payments/PaymentReason.h"
#include "Services/Analytics/AnalyticsTracker.h"
#include "Services/Store/ProductCatalogue.h"
#include "Utility/Log.h"
#include "View/Common/Toast.h"

COMPONENT(PaymentConnectionPopup, Popup, closeButton)

// Tells the player why a purchase hasn't arrived: it is paid but not delivered yet, or the payment itself is still pending.
static void ShowPaymentDelay(const StoreTransaction& transaction) {
    Toast::ShowTerm(transaction.State == TransactionState::Purchased ? "payment_arrives_soon" : "payment_pending", 2, ToastPlace::Top);
}

// Starts a purchase with real money, and covers the screen until it has ended. Returns false if the product can't be bought now, after a
// message that says why.
bool PaymentConnectionPopup::Show(std::string_view productId, PaymentReason paymentReason) {
    auto& payments = PaymentModel::Instance();
    auto* product = payments.GetByProductId(productId);

    // An offer may have ended while its popup was open. Don't sell a product that no model would deliver.
    auto promise = PaymentResolverManager::FindPurchasePromise(productId);
    if (!product || !promise) {
        if (!product && payments.InitializedStore)
            LogWarning(Compose("The store doesn't sell ", productId, ": is it the PlatformId of a product in ProductCatalogue.json?"));
        constexpr auto NotForSaleTerm = "payment_product_available";  // "The shop doesn't have this right now."
        // At the top, so that the toast doesn't cover the price.
        Toast::ShowTerm(product ? NotForSaleTerm : "payment_failed", 2, ToastPlace::Top);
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

// If the store doesn't answer, the player can close the popup. The purchase still arrives if it is paid later.
Routine PaymentConnectionPopup::ShowCloseButtonLater() {
    co_await Seconds(10);
    closeButton->SetActive(true);
}

// The purchase has succeeded. The popup that has offered the product shows what the player gets.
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
