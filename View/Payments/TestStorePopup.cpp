#include "View/Payments/TestStorePopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Services/Store/TestStore.h"

COMPONENT(TestStorePopup, Popup, product, price, OnBuyClicked)

static const bool isRegistered = [] {
    TestStore::AskPlayer = &TestStorePopup::Ask;
    return true;
}();

// Replaces the screen of a real store on a desktop. Returns whether the player has tapped "Buy"; nothing is paid.
Answer<bool> TestStorePopup::Ask(StoreProduct product) {
    auto isConfirmed = std::make_shared<bool>(false);
    auto popup = FromTemplate<TestStorePopup>("UI/Popup/TestStorePopup");
    popup->product->SetText(product.Id);
    popup->price->SetText(product.localizedPrice);
    popup->_isConfirmed = isConfirmed;

    co_await UntilDestroyed(popup);
    co_return *isConfirmed;
}

void TestStorePopup::OnBuyClicked() {
    *_isConfirmed = true;
    Close();
}
