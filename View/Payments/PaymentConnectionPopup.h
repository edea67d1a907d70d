#pragma once

#include "Model/Payments/PaymentModel.h"
#include "View/Popup/Popup.h"

// Every purchase with real money goes through this popup. It stays behind the store's own screens until the
// purchase has ended or is delayed.
class PaymentConnectionPopup : public Popup {
public:
    Ref<SceneObject> closeButton;  // appears if the store doesn't answer; a purchase that is paid later still arrives

    // Returns false if no purchase was started. Then a message has already told the player why.
    static bool Show(std::string_view productId, PaymentReason paymentReason);

private:
    void OnStart() override;
    Routine ShowCloseButtonLater();
    void OnSuccess(const StoreTransaction& transaction, const Rewards&);
    void OnFailed(const StoreTransaction& transaction);
    void OnDelayed(const StoreTransaction& transaction);

    StoreProduct _product;
    PaymentReason _reason{};
};
