#include "View/Rewards/ItemDisplayer.h"

#include "Engine/Particles/Particles.h"
#include "Engine/Templates/ComponentTable.h"
#include "View/Common/ShopUtil.h"

COMPONENT(ItemDisplayer, Component, itemDisplay, onUpdateEffect, effectHolder)

void ItemDisplayer::SetCount(int64_t quantity) {
    _itemQuantity = quantity - OnItsWay();
    ShowQuantity();
}

void ItemDisplayer::Reserve(int64_t quantity) {
    _reserved += quantity;
    _itemQuantity -= quantity;
    ShowQuantity();
}

void ItemDisplayer::StartFlight(int64_t quantity) {
    _reserved -= std::min(quantity, _reserved);
    _flying += quantity;
}

void ItemDisplayer::Arrive(int64_t quantity) {
    _flying -= quantity;
    AddItem(quantity);
}

void ItemDisplayer::AddItem(int64_t quantity) {
    _itemQuantity += quantity;
    ShowQuantity();
    if (!onUpdateEffect || !Object().IsActive() || Object().IsEnding())
        return;
    if (!_instantiatedEffect)
        _instantiatedEffect = SceneObject::FromTemplate(onUpdateEffect, effectHolder ? effectHolder : Ref<SceneObject>(Object()));
    for (auto& particles : _instantiatedEffect->FindAllInSubtree<Particles>())
        particles->Play();
}

// Never shows less than 0: the player may spend coins that haven't arrived yet.
void ItemDisplayer::ShowQuantity() {
    if (itemDisplay)
        itemDisplay->SetText(ShopUtil::GetCoinAmountLabel(std::max<int64_t>(0, _itemQuantity)));
}
