#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

#include <memory>

struct StoreProduct;

// The screen of a store that there isn't: on a desktop players buy here, and nothing is paid.
class TestStorePopup : public Popup {
public:
    Ref<Label> product, price;

    static Answer<bool> Ask(StoreProduct product);  // whether the player buys it
    void OnBuyClicked();

private:
    std::shared_ptr<bool> _buys;
};
