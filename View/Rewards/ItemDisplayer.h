#pragma once

#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"

class ItemDisplayer;

// Coins or other items that the player already owns, but that a counter doesn't show yet, because they will fly to it.
// ItemDisplayer::HoldBack() creates this object. If it is destroyed, the counter shows them at once. If it is moved into
// CollectingEffectController::CollectItem(), they fly first.
class HeldAmount {
public:
    HeldAmount() = default;
    HeldAmount(HeldAmount&& other) noexcept : _counter(other._counter), _amount(std::exchange(other._amount, 0)) {}
    HeldAmount& operator=(HeldAmount&& other) noexcept;
    ~HeldAmount();

    int64_t Amount() const { return _amount; }
    HeldAmount SplitOff(int64_t amount);  // splits off a part; if less is left, all of it

private:
    friend class ItemDisplayer;
    HeldAmount(Ref<ItemDisplayer> counter, int64_t amount) : _counter(counter), _amount(amount) {}

    Ref<ItemDisplayer> _counter;
    int64_t _amount = 0;
};

// A counter, for example of coins. Its owner calls SetCount() with the real number after each change. The counter leaves out everything
// that is held back or still flying to it, so the result is right in any order:
//
//     wallet.AddCoins(50);                              // the counter follows the wallet: 1 050
//     auto coins = counter->HoldBack(50);               // 1 000
//     effectController->CollectItem(std::move(coins));  // and up to 1 050 again, coin by coin
//
class ItemDisplayer : public Component {
public:
    Ref<Label> itemDisplay;
    TemplateRef onUpdateEffect;      // particles, played whenever something arrives
    Ref<SceneObject> effectHolder;  // parent of the effect; if empty, the counter

    virtual void SetCount(int64_t quantity);
    [[nodiscard]] HeldAmount HoldBack(int64_t quantity);

    int64_t Shown() const { return _count - _heldBack; }
    int64_t HeldBack() const { return _heldBack; }  // includes what is flying here

protected:
    virtual void AddItem(int64_t quantity);  // shows an amount that was held back until now

private:
    friend class HeldAmount;
    void ShowQuantity();

    int64_t _count = 0, _heldBack = 0;
    Ref<SceneObject> _instantiatedEffect;
};
