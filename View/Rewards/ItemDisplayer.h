#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"

// A counter, for example of coins. It doesn't show amounts that are still flying to it. Its owner calls SetCount() with the real number
// after each change. The counter subtracts everything that is reserved or flying, so the result is right in any order:
//
//     wallet.AddCoins(50);                // the counter follows the wallet: 1 050
//     counter->Reserve(50);               // 1 000
//     effectController->CollectItem(50);  // and up to 1 050 again, coin by coin
//
class ItemDisplayer : public Component {
public:
    Ref<Label> itemDisplay;
    TemplateRef onUpdateEffect;      // particles, played whenever something arrives
    Ref<SceneObject> effectHolder;  // parent of the effect; if empty, the counter

    virtual void SetCount(int64_t quantity);
    virtual void AddItem(int64_t quantity);
    int64_t Shown() const { return _itemQuantity; }

    // Leaves out an amount that SetCount() includes already, but that will fly here later.
    void Reserve(int64_t quantity);

    // For animations: call StartFlight() when an amount starts to fly, and Arrive() when it has reached the counter. A flying amount no
    // longer counts as reserved.
    void StartFlight(int64_t quantity);
    void Arrive(int64_t quantity);
    int64_t OnItsWay() const { return _reserved + _flying; }

private:
    void ShowQuantity();

    int64_t _itemQuantity = 0;
    int64_t _reserved = 0, _flying = 0;
    Ref<SceneObject> _instantiatedEffect;
};
