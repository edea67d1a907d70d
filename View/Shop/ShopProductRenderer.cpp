#include "View/Shop/ShopProductRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "View/Common/Toast.h"
#include "View/Payments/PaymentConnectionPopup.h"

COMPONENT(ShopProductRenderer, Component)

// One purchase at a time, whatever else is tapped meanwhile.
void ShopProductRenderer::Buy(std::string_view productId, PaymentReason paymentReason) {
    if (PopupManager::Instance().GetPopup<PaymentConnectionPopup>())
        return;
    if (!PaymentModel::Instance().GetByProductId(productId))
        return Toast::ShowTerm("payment_product_available");
    PaymentConnectionPopup::Show(productId, nullptr, paymentReason);
}
