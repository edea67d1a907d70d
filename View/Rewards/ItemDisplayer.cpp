#include "View/Rewards/ItemDisplayer.h"

#include "Engine/Particles/Particles.h"
#include "Engine/Templates/ComponentTable.h"
#include "Utility/Guard.h"
#include "View/Common/ShopUtil.h"

COMPONENT(ItemDisplayer, Component, itemDisplay, onUpdateEffect, effectHolder)

HeldAmount& HeldAmount::operator=(HeldAmount&& other) noexcept {
    HeldAmount replaced(std::move(*this));  // its destructor lets the counter show the old amount
    _counter = other._counter;
    _amount = std::exchange(other._amount, 0);
    return *this;
}

HeldAmount::~HeldAmount() {
    if (_amount != 0 && _counter)
        Guard("a counter", [&] { _counter->AddItem(_amount); });
}

HeldAmount HeldAmount::SplitOff(int64_t amount) {
    amount = std::min(amount, _amount);
    _amount -= amount;
    return {_counter, amount};
}

void ItemDisplayer::SetCount(int64_t quantity) {
    _count = quantity;
    ShowQuantity();
}

// Lowers the visible number until the result is destroyed, for example because coins will fly to the counter.
HeldAmount ItemDisplayer::HoldBack(int64_t quantity) {
    _heldBack += quantity;
    ShowQuantity();
    return {*this, quantity};
}

// Something has arrived at the counter, for example a coin. Adds it to the visible number, with an effect.
void ItemDisplayer::AddItem(int64_t quantity) {
    _heldBack -= quantity;
    ShowQuantity();
    if (!onUpdateEffect || !Object().IsActive() || Object().IsBeingDestroyed())
        return;

    if (!_instantiatedEffect)
        _instantiatedEffect = SceneObject::FromTemplate(onUpdateEffect, effectHolder ? effectHolder : Ref<SceneObject>(Object()));
    for (auto& particles : _instantiatedEffect->FindAllInSubtree<Particles>())
        particles->Play();
}

// Never shows less than 0: the player may spend coins that haven't arrived yet.
void ItemDisplayer::ShowQuantity() {
    if (itemDisplay)
        itemDisplay->SetText(ShopUtil::GetCoinAmountLabel(std::max<int64_t>(0, Shown())));
}
