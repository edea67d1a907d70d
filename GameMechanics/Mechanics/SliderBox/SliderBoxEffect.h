#pragma once

#include "GameMechanics/CardEffects/HiddenEffect.h"
#include "GameMechanics/Mechanics/SliderBox/SliderBox.h"

// Hides a card of a box as long as the lid lies over it. Boosters reach it all the same.
class SliderBoxEffect final : public HiddenEffect {
public:
    SliderBoxEffect(CardEffectSettings& settings, Card& card, SliderBox& box) : HiddenEffect(settings, card), _sliderBox(box) {}

    bool IsActive() const override { return HiddenEffect::IsActive() && _sliderBox.IsCovering(*MyCard); }
    bool IsBlockingCardAction() const override { return HiddenEffect::IsBlockingCardAction() && _sliderBox.IsCovering(*MyCard); }
    bool HasVisual() const override { return false; }  // the lid is drawn
    bool CanBeUsedByBooster(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }
    bool CanBeUsedByPowerUp(RewardType) const override { return MyCard->InTable() && MyCard->IsOpen(); }

private:
    SliderBox& _sliderBox;
};
