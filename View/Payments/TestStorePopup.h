#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

#include <memory>

struct StoreProduct;

// The screen of the test store, which replaces a real store on a desktop. Nothing is paid.
class TestStorePopup : public Popup {
public:
    Ref<Label> product, price;

    static Answer<bool> Ask(StoreProduct product);  // returns whether the player buys it
    void OnBuyClicked();

private:
    std::shared_ptr<bool> _isConfirmed;
};
