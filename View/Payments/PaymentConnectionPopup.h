#pragma once

#include "Model/Payments/PaymentModel.h"
#include "View/Popup/Popup.h"

// The one way to buy something for real money. Stands behind the store's own screens until it hears how that purchase ended.
class PaymentConnectionPopup : public Popup {
public:
    Ref<SceneObject> closeButton;  // comes when the store keeps silent; what is paid later arrives all the same

    // False: nothing has been asked of the store. Then the player has been told why.
    static bool Show(std::string_view productId, PaymentReason paymentReason);

private:
    void OnStart() override;
    Routine OfferToClose();
    void OnSuccess(const StoreTransaction& transaction, const Rewards&);
    void OnFailed(const StoreTransaction& transaction);
    void OnDelayed(const StoreTransaction& transaction);

    StoreProduct _product;
    PaymentReason _reason{};
};
