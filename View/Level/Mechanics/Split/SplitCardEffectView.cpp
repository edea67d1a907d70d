/*
 * Chooses the picture of the cut once, when the view is attached, and widens the card's bounds by
 * the offset of the halves.
 */
#include "View/Level/Mechanics/Split/SplitCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Mechanics/Split/SplitCardEffect.h"

COMPONENT(SplitCardEffectView, BaseCardEffectView, cracks)

void SplitCardEffectView::OnAttached() {
    cracks->SetSprite(CardEffect->MySettings.isVertical ? "split_effect_vertical" : "split_effect_horizontal");
}

void SplitCardEffectView::ExpandBounds(Rect& seen) const {
    // Moving both corners outwards keeps the centre: with an offset of 20, a side from 0 to 100
    // becomes -20 to 120.
    auto distance = SplitCardEffect::OffsetOfFirstHalf(CardEffect->MySettings);
    seen = {seen.min - distance, seen.max + distance};
}
