#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"

// A counter that knows what is still on its way to it. Whoever owns the number calls `SetCount` with the truth, whenever
// and as often as it changes; shown is that less what flies, so the end is right in any order:
//
//     wallet.AddCoins(50);                // the counter follows the wallet: 1 050
//     counter->Reserve(50);               // 1 000
//     effectController->CollectItem(50);  // and up to 1 050 again, coin by coin
//
class ItemDisplayer : public Component {
public:
    Ref<Label> itemDisplay;
    TemplateRef onUpdateEffect;      // particles, played whenever something arrives
    Ref<SceneObject> effectHolder;  // of the effect; none: the counter

    virtual void SetCount(int64_t quantity);
    virtual void AddItem(int64_t quantity);
    int64_t Shown() const { return _itemQuantity; }

    // What is counted already, but will fly here later.
    void Reserve(int64_t quantity);

    // For what flies: it has set out, the reserved part first; and it is here.
    void SetOut(int64_t quantity);
    void Arrive(int64_t quantity);
    int64_t OnItsWay() const { return _reserved + _flying; }

private:
    void ShowQuantity();

    int64_t _itemQuantity = 0;
    int64_t _reserved = 0, _flying = 0;
    Ref<SceneObject> _instantiatedEffect;
};
